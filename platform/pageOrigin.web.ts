export const pageOrigin: string | undefined = location.origin;
