function refuse(event: DragEvent) {
  if (!event.dataTransfer?.types.includes('Files')) return;
  event.preventDefault();
  event.dataTransfer.dropEffect = 'none';
}

/** A browser opens a file that is dropped on a page, some in the page's place: a call would end there. */
export function refuseFileDrops(): () => void {
  const watching = new AbortController();
  // On an element that has just come under the pointer, Chromium goes by the answer to 'dragenter' alone.
  for (const type of ['dragenter', 'dragover', 'drop'] as const)
    window.addEventListener(type, refuse, watching);
  return () => watching.abort();
}
