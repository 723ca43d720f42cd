export const ROOT: string;
export function fingerprint(files: string[], ...extras: unknown[]): string;
export function run(
  command: string | string[],
  options?: { live?: boolean; env?: Record<string, string> },
): Promise<string>;
