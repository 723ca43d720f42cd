/** For a modal that may go while an alert stands over it. A phone puts the focus back by itself. */
export function useFocusBackAfterAlert(): void {}
