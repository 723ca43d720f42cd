import { useEffect, useState } from 'react';
import { ChannelDetails, ChannelDetailsContextProvider } from '../../chat';
import { ChatHost, useNamedChannel } from './shell/ChatHost';
import type { HostProps } from './shell/signIn';

function Screen({ params }: HostProps) {
  const channel = useNamedChannel(params);
  const [isLoaded, setLoaded] = useState(false);
  useEffect(() => void channel.watch().then(() => setLoaded(true)), [channel]);
  if (!isLoaded) return null;
  return (
    <ChannelDetailsContextProvider channel={channel}>
      <ChannelDetails />
    </ChannelDetailsContextProvider>
  );
}

/** The kit's details screen of the chat `cid`. */
export default function Details(props: HostProps) {
  return (
    <ChatHost {...props}>
      <Screen {...props} />
    </ChatHost>
  );
}
