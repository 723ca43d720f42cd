/*
 * Tells from the text of a URI alone whether it names an SVG.
 */
import { useMemo } from 'react';

export const isSvgUri = (uri: unknown): boolean =>
  typeof uri === 'string' && /^(data:image\/svg\+xml|[^?#]*\.svg([?#]|$))/i.test(uri);

export const useIsSvg = (uri: unknown): boolean => useMemo(() => isSvgUri(uri), [uri]);
