export { type RenderOptions, render, renderHook } from './render';
export { collectLog, startFakeCall } from './startFakeCall';
