type Package = typeof import('@shopify/flash-list');

export type {
  FlashListProps as RecyclingListProps,
  FlashListRef as RecyclingListHandle,
} from '@shopify/flash-list';

// It is absent without a word: most apps never ask for it, and `metro.config.js` keeps it out of Vinto.
function load(): Package | undefined {
  try {
    return require('@shopify/flash-list');
  } catch {
    return undefined;
  }
}

const loaded = load();

/** A list that reuses the views of its rows, from an optional package. Without that, the context answers nothing. */
export const recyclingList = {
  List: loaded?.FlashList,
  useListContext: loaded?.useFlashListContext ?? (() => undefined),
};
