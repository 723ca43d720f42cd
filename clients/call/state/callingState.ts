export enum CallingState {
  IDLE = 'idle',
  RINGING = 'ringing',
  JOINING = 'joining',
  JOINED = 'joined',
  LEFT = 'left',
  /** Never reached: there is no media server to move away from. */
  MIGRATING = 'migrating',
  RECONNECTING = 'reconnecting',
  RECONNECTING_FAILED = 'reconnecting-failed',
  OFFLINE = 'offline',
}

export type CallingStep =
  | { type: 'rang' | 'joinAsked' | 'seated' | 'socketLost' | 'networkLost' | 'gaveUp' | 'left' }
  | { type: 'joinFailed'; from: CallingState };

const { IDLE, RINGING, JOINING, JOINED, LEFT, RECONNECTING, RECONNECTING_FAILED, OFFLINE } = CallingState;

/** Joined, be the service in reach or not. */
export const isInCall = (state: CallingState): boolean => [JOINED, RECONNECTING, OFFLINE].includes(state);

/** Rings or runs. */
export const isUnderWay = (state: CallingState): boolean => state !== IDLE && state !== LEFT;

/** A step that does not fit the state leaves it as it is. */
export function nextCallingState(state: CallingState, step: CallingStep): CallingState {
  switch (step.type) {
    case 'rang':
      return isUnderWay(state) ? state : RINGING;
    case 'joinAsked':
      return isInCall(state) ? state : JOINING;
    case 'joinFailed':
      return state === JOINING ? step.from : state;
    case 'seated':
      return state === JOINING || isInCall(state) ? JOINED : state;
    case 'socketLost':
      return isInCall(state) ? RECONNECTING : state;
    case 'networkLost':
      return isInCall(state) ? OFFLINE : state;
    case 'gaveUp':
      return isInCall(state) ? RECONNECTING_FAILED : state;
    case 'left':
      return LEFT;
  }
}
