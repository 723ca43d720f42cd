// `flushSync(() => change())` has drawn whatever the change causes by the time it returns.
export { flushSync } from 'react-dom';
export { connectClient } from './connectClient';
export { setInFront, setOnline } from './device';
export { createDrawCounter } from './drawCounter';
export { givePhone } from './givePhone';
export { type RenderOptions, render, renderHook } from './render';
export { renderChannelList } from './renderChannelList';
export { openChannel, renderInChannel } from './renderInChannel';
export { renderMessage } from './renderMessage';
