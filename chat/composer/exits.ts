/*
 * Supplies native views with fade and zoom exits; the web variant has neither, hence optional.
 */
import { transitions } from '../root/animations/transitions';
import type { DirectedAnimations } from '../root/animations/types';

type Exit = DirectedAnimations['exiting']['top'];

export const exits: { fade?: Exit; zoom?: Exit } = {
  fade: transitions.fadeOut200,
  zoom: transitions.zoomOut200,
};
