export const windowOrigin = { isBelowTopInset: false };
