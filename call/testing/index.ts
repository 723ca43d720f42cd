export { type RenderOptions, render, renderHook } from './render';
