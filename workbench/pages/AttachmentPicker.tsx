/*
 * Shows a channel with its attachment picker open, over a photo library chosen with the row of
 * buttons. A press changes the state, which registers another getPhotos handler and, through the
 * key on Channel, mounts the whole channel afresh. Opener sits inside Channel because it takes the
 * function that opens the picker from the message input context.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { View } from 'react-native';
import {
  Button,
  Channel,
  defaultNativeHandlers,
  MessageComposer,
  MessageList,
  registerNativeHandlers,
  useMessageInputContext,
} from '../../chat';
import { makePhotoLibrary } from '../../clients/chat/testing';
import { useFakeChannel } from '../fakeChat';

const LIBRARIES = {
  '5,000': makePhotoLibrary(5000),
  Limited: makePhotoLibrary(4, true),
  // Rejects when it is called; a promise already rejected here would be reported as unhandled
  // while the module loads.
  Refused: () => Promise.reject(new Error('getPhotos Error')),
  None: null,
};
type Library = keyof typeof LIBRARIES;

function Opener() {
  const { openAttachmentPicker } = useMessageInputContext();
  useEffect(openAttachmentPicker, [openAttachmentPicker]);
  return null;
}

export default function AttachmentPicker() {
  const channel = useFakeChannel();
  const [library, setLibrary] = useState<Library>('5,000');
  // A layout effect runs before the passive effect in Opener, so the handler for the chosen
  // library is registered by the time the picker opens.
  useLayoutEffect(() => {
    registerNativeHandlers({ getPhotos: LIBRARIES[library], iOS14RefreshGallerySelection: async () => {} });
    const { getPhotos, iOS14RefreshGallerySelection } = defaultNativeHandlers;
    return () => registerNativeHandlers({ getPhotos, iOS14RefreshGallerySelection });
  }, [library]);

  return (
    <>
      <View style={{ flexDirection: 'row' }}>
        {(Object.keys(LIBRARIES) as Library[]).map((name) => (
          <Button
            key={name}
            label={name}
            onPress={() => setLibrary(name)}
            selected={name === library}
            style={{ flex: 1 }}
            type="ghost"
            variant="secondary"
          />
        ))}
      </View>
      <Channel channel={channel} disableAttachmentPicker={library === 'None'} key={library}>
        <MessageList />
        <MessageComposer />
        <Opener />
      </Channel>
    </>
  );
}
