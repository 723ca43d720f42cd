export const WEB_FOLDER: string;
export function replaceBuild(served: string, fresh: string): void;
export function buildWeb(): Promise<string>;
