export const getDisplayName = ({ displayName, name }: { displayName?: string; name?: string }): string =>
  displayName || name || 'Component';
