export { Chat, type ChatProps } from './Chat';
export * from './channel/public';
export * from './composer/public';
export { DEFAULT_COMPONENTS } from './defaultComponents';
export * from './message/public';
export { OverlayProvider, type OverlayProviderProps } from './OverlayProvider';
export * from './root/public';
export * from './theme/public';
export * from './ui/public';
