import { type Call, CallingState } from '../../../clients/call';

/** Tells of the call's end for all and of leaving it here; one ending may bring both. Returns the undo. */
export function onCallOver(call: Call, handlers: { ended(): void; left(): void }) {
  const stopListening = call.on('call.ended', handlers.ended);
  const subscription = call.state.callingState$.subscribe((state) => {
    if (state === CallingState.LEFT) handlers.left();
  });
  return () => {
    stopListening();
    subscription.unsubscribe();
  };
}
