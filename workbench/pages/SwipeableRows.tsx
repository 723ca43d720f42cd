/*
 * Shows rows that uncover one, two or four buttons when swiped. The rows share one registry,
 * through which pressing a button or a row closes whatever is open.
 */
import {
  Copy,
  createStyles,
  MenuPointHorizontal,
  Mute,
  Pin,
  RightActions,
  SwipableWrapper,
  useTheme,
} from '../../chat';
import { SwipeRegistryProvider, useSwipeRegistryContext } from '../../chat/testing/workbench';
import { people } from '../../clients/chat/testing';
import { PersonRow } from '../PersonRow';
import { State, States } from '../States';

const ICONS = [MenuPointHorizontal, Mute, Pin, Copy];

/**
 * Takes the first icons in order, so 2 gives the menu and mute. Buttons at odd positions get the
 * accent background and the text colour that belongs on it.
 */
function Row({ buttons }: { buttons: number }) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const registry = useSwipeRegistryContext();
  const items = ICONS.slice(0, buttons).map((Icon, index) => ({
    action: () => registry?.closeAll(),
    Content: () => <Icon pathFill={index % 2 ? semantics.textOnAccent : semantics.textPrimary} />,
    contentContainerStyle: [styles.button, index % 2 === 1 && styles.accent],
    id: `${index}`,
  }));
  // The count serves as the row's id in the registry, which works as long as no two rows have the
  // same number of buttons.
  return (
    <SwipableWrapper
      swipableProps={{ renderRightActions: (_, moved) => <RightActions items={items} translation={moved} /> }}
      swipeableId={`${buttons}`}
    >
      <PersonRow onPress={registry?.closeAll} user={people.rose} />
    </SwipableWrapper>
  );
}

/**
 * The provider has to enclose all the rows, or `closeAll` would not reach from one to another.
 */
export default function SwipeableRows() {
  return (
    <SwipeRegistryProvider>
      <States>
        {[1, 2, 4].map((buttons) => (
          <State edgeToEdge key={buttons} name={`Swipe to uncover ${buttons}`}>
            <Row buttons={buttons} />
          </State>
        ))}
      </States>
    </SwipeRegistryProvider>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  accent: { backgroundColor: semantics.accentPrimary },
  button: {
    alignItems: 'center',
    backgroundColor: semantics.backgroundCoreSurfaceDefault,
    flex: 1,
    justifyContent: 'center',
  },
}));
