/**
 * A browser clicks what lies under a finger at its release. In a list that something new has moved meanwhile this is
 * another row, so the click goes to what the finger was put on. Gives its undo.
 */
export function clickWhereTouched(list: HTMLElement): () => void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  let touched: EventTarget | null = null;

  const onDown = ({ pointerType, target }: PointerEvent) => {
    touched = pointerType === 'touch' ? target : null;
  };
  const onClick = (click: MouseEvent) => {
    const meant = touched as Element | null;
    touched = null;
    // A click that the keyboard or a screen reader made has no count.
    if (!meant?.isConnected || meant === click.target || click.detail === 0) return;
    click.stopPropagation();
    click.preventDefault();
    meant.dispatchEvent(new MouseEvent('click', click));
  };

  list.addEventListener('pointerdown', onDown, options);
  list.addEventListener('click', onClick, options);
  return () => listening.abort();
}
