export const HOSTS_FOLDER: string;
export function buildHosts(): Promise<void>;
