const randomPart = () => Math.random().toString(36).slice(2, 10).padEnd(8, '0');

/** Tells records apart and is no secret. A phone's engine has no `crypto`, and neither has a page on plain HTTP. */
export const generateRandomId = (): string => `${Date.now().toString(36)}-${randomPart()}${randomPart()}`;
