/** Ends the press under a drag that has just begun. On the phone the gesture system does so by itself. */
export function cancelPress(_direction?: 'up' | 'down') {}
