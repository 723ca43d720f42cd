export { installFakeFilters } from './fakeFilters';
export { render, renderHook } from './render';
export {
  button,
  buttonNames,
  fakeTheClock,
  passFrames,
  passTime,
  prepareCall,
  showCall,
  stillPicture,
  TILE,
  tilesIn,
} from './showCall';
export { collectLog, startFakeCall } from './startFakeCall';
