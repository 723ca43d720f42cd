/*
 * Shows a reaction button and, while open, the picker placed by the button's frame. The frame
 * comes from layout events and is measured again before opening, so the picker gets the current
 * position. A given onPressHandler replaces the opening altogether.
 */
import { useRef, useState } from 'react';
import type { LayoutRectangle, View } from 'react-native';
import { OwnCapability } from '../../../clients/call';
import { Restricted } from '../../providers/bindings/Restricted';
import { Reaction } from '../../providers/icons/icons';
import { ButtonTestIds } from '../../providers/testIds';
import { type ControlProps, IconButton } from '../controls/IconButton';
import { ReactionsPicker, type ReactionsPickerProps } from './ReactionsPicker';

export type ReactionsButtonProps = ControlProps & Pick<ReactionsPickerProps, 'supportedReactions'>;

const MEASURES = ['x', 'y', 'width', 'height'] as const;

/** Opens a column of emoji above itself, and sends the chosen one to the call. */
export function ReactionsButton({ onPressHandler, supportedReactions }: ReactionsButtonProps) {
  const button = useRef<View>(null);
  const [frame, setFrame] = useState<LayoutRectangle>();
  const [isOpen, setOpen] = useState(false);

  // Returning the former object when all four measures agree lets React skip the update. The first
  // frame is kept because it differs from undefined.
  const keepFrame = (next: LayoutRectangle) =>
    setFrame((before) => (MEASURES.every((measure) => before?.[measure] === next[measure]) ? before : next));

  // A browser reports no layout when the button has only moved.
  const open = () =>
    button.current?.measure((x, y, width, height) => {
      // Set before the picker opens, so that its first render already has a position.
      keepFrame({ x, y, width, height });
      setOpen(true);
    });

  // The picker stands outside Restricted, so an open one stays when the permission to react is
  // withdrawn.
  return (
    <>
      <Restricted requiredGrants={[OwnCapability.CREATE_REACTION]}>
        <IconButton
          Icon={Reaction}
          name="Send a reaction"
          onLayout={({ nativeEvent }) => keepFrame(nativeEvent.layout)}
          onPress={onPressHandler ?? open}
          ref={button}
          testID={ButtonTestIds.REACTION}
        />
      </Restricted>
      {isOpen && (
        <ReactionsPicker
          onRequestedClose={() => setOpen(false)}
          reactionsButtonLayoutRectangle={frame}
          supportedReactions={supportedReactions}
        />
      )}
    </>
  );
}
