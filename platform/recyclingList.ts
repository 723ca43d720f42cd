// Without the package its types are `any`, so that an app which does without it passes its type check.
// biome-ignore lint/suspicious/noTsIgnore: the error is there only without the package
// @ts-ignore
import type * as FlashList from '@shopify/flash-list';

export type RecyclingListProps<Item> = FlashList.FlashListProps<Item>;
export type RecyclingListHandle<Item> = FlashList.FlashListRef<Item>;

// It is absent without a word: most apps never ask for it, and `metro.config.js` and `vite.config.mts` keep it out of Vinto.
function load(): typeof FlashList | undefined {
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
