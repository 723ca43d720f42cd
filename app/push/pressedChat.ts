let waiting: string | undefined;
let open: ((id: string) => void) | undefined;

/** Takes the cid of a pressed notification. The press may have started the app, whose screens come later. */
export function takePress(cid: string) {
  const [type, id] = cid.split(':');
  if (type !== 'messaging' || !id) return;
  if (open) open(id);
  else waiting = id;
}

/** Gives the undo. */
export function followPressedChats(listener: (id: string) => void) {
  open = listener;
  if (waiting) open(waiting);
  waiting = undefined;
  return () => {
    open = undefined;
  };
}
