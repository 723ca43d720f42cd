/** Needs neither a selection nor the focus, so it also works from under a modal. */
function copyByCommand(text: string) {
  const listening = new AbortController();
  const { signal } = listening;
  const fill = (event: ClipboardEvent) => {
    event.preventDefault();
    event.clipboardData?.setData('text/plain', text);
  };
  // Without a selection Safari copies only for a page that claims the command beforehand.
  document.addEventListener('beforecopy', (event) => event.preventDefault(), { signal });
  document.addEventListener('copy', fill, { signal });
  const copied = document.execCommand('copy');
  listening.abort();
  return copied;
}

export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    // On plain HTTP there is no `navigator.clipboard`.
    return copyByCommand(text);
  }
}
