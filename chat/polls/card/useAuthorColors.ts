import { useTheme } from '../../theme/ThemeContext';
import { useIsPollCreatedByCurrentUser } from '../state/usePollState';

/** The colours of an outgoing bubble for the poll's creator, and those of an incoming one for everybody else. */
export function useAuthorColors(forceIncoming = false) {
  const { semantics } = useTheme().theme;
  const side = useIsPollCreatedByCurrentUser() && !forceIncoming ? 'Outgoing' : 'Incoming';
  return {
    border: semantics[`chatBorderOnChat${side}`],
    fill: semantics[`chatPollProgressFill${side}`],
    text: semantics[`chatText${side}`],
    track: semantics[`chatPollProgressTrack${side}`],
  };
}
