/** Whether a browser can be given a small disk of its own for its profile. */
export function canMakeDisk(): boolean;
