/*
 * Makes the shared animation builders once, at import, all set with the same 200 ms.
 */
import { FadeIn, FadeOut, LinearTransition, ZoomIn, ZoomOut } from 'react-native-reanimated';
import { boundedZoom } from './boundedZoom';

const DURATION_MS = 200;
/**
 * One call yields both records, each with a builder for every side.
 */
const bounded = boundedZoom(DURATION_MS);

export const transitions = {
  layout200: LinearTransition.duration(DURATION_MS),
  springLayout200: LinearTransition.springify(DURATION_MS),
  fadeIn200: FadeIn.duration(DURATION_MS),
  fadeOut200: FadeOut.duration(DURATION_MS),
  zoomIn200: ZoomIn.duration(DURATION_MS),
  zoomOut200: ZoomOut.duration(DURATION_MS),
  boundedZoomIn200: bounded.entering,
  boundedZoomOut200: bounded.exiting,
} as const;
