export const ROOT: string;
export function fingerprint(files: string[], ...extras: unknown[]): string;
