import { type PropsWithChildren, useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, useColorScheme, View } from 'react-native';
import { useMessageComposer, useMessageInputContext, useTheme } from '../../../chat';
import { Modal, onBackPress } from '../../../platform';
import { pickFor } from '../../session/picking';
import { TEXTS } from '../../texts';
import { Button } from '../../ui/Button';
import { C } from '../../ui/palette';
import { s } from '../../ui/styles';
import { useFrameBottom } from './frameInsets';

const texts = TEXTS.attach;

// A phone shows no picker while a modal is still on its way out.
const SHEET_GONE_MS = 250;

/** The composer's attach button, with the sheet that it opens. */
export function Attach() {
  const composer = useMessageComposer();
  const input = useMessageInputContext();
  const [isOpen, setOpen] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  // In a browser a modal takes the back press only once it has faded in; until then the chat would close.
  useEffect(() => {
    if (!isOpen) return;
    return onBackPress(() => {
      setOpen(false);
      return true;
    });
  }, [isOpen]);

  const choose = (operation: () => Promise<unknown>) => () => {
    setOpen(false);
    // The fading sheet still takes presses.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => void pickFor(composer, operation), SHEET_GONE_MS);
  };

  return (
    <>
      <PlusButton onPress={() => setOpen(true)} />
      <Sheet isOpen={isOpen} onClose={() => setOpen(false)}>
        <Button
          kind="plain"
          label={texts.library}
          onPress={choose(input.pickAndUploadImageFromNativePicker)}
        />
        <Button kind="plain" label={texts.photo} onPress={choose(() => input.takeAndUploadImage('image'))} />
        <Button kind="plain" label={texts.video} onPress={choose(() => input.takeAndUploadImage('video'))} />
        <Button kind="plain" label={texts.file} onPress={choose(input.pickFile)} />
      </Sheet>
    </>
  );
}

function PlusButton({ onPress }: { onPress: () => void }) {
  // Unlike the app's other pieces it stands on the kit's ground, which is dark on a dark phone.
  const { semantics } = useTheme().theme;
  const borderColor = useColorScheme() === 'dark' ? semantics.borderCoreDefault : C.line;
  return (
    <Pressable
      role="button"
      aria-label={texts.button}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.button, { borderColor }, pressed && s.dimmed]}
    >
      <Text style={[styles.plus, { color: semantics.buttonPrimaryText }]}>+</Text>
    </Pressable>
  );
}

function Sheet({ isOpen, onClose, children }: PropsWithChildren<{ isOpen: boolean; onClose: () => void }>) {
  const bottom = useFrameBottom();
  return (
    <Modal
      aria-label={texts.button}
      transparent
      animationType="fade"
      visible={isOpen}
      onRequestClose={onClose}
    >
      <Pressable role="button" aria-label={texts.close} onPress={onClose} style={styles.backdrop} />
      <View style={[styles.panel, { paddingBottom: 12 + bottom }]}>{children}</View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 24,
  },
  plus: { fontSize: 28, lineHeight: 32 },
  // It takes the focus as the sheet opens, and a browser's own style of outline ignores the width.
  backdrop: {
    position: 'absolute',
    inset: 0,
    backgroundColor: C.backdrop,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  panel: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: 640,
    marginTop: 'auto',
    padding: 12,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    backgroundColor: C.white,
  },
});
