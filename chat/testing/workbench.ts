// The inner pieces that the workbench shows. They stand apart from `index.ts`, which loads the test runner.
export { MessageListItemProvider } from '../channel/list/MessageListItemContext';
export { useCreateChannelsContext } from '../channel-list/list/ChannelList';
export { RetryBadge } from '../ui/badges/failureBadges';
export { ClippingFadeBottom } from '../ui/ClippingFadeBottom';
export { NativeShimmerView } from '../ui/indicators/NativeShimmerView';
export { SwipeRegistryProvider, useSwipeRegistryContext } from '../ui/swipe/SwipeRegistryContext';
