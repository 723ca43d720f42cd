import type { EmojiSuggestion } from './types';

/** Short names that begin with the query come first, the shortest of them at the top; then other names and tags. */
export async function findEmojis(query: string): Promise<EmojiSuggestion[]> {
  // Loaded on first use: the table would weigh on the app's start.
  const { gemoji } = await import('gemoji');
  const wanted = query.toLowerCase();
  const begins = (word: string) => word.startsWith(wanted);
  const best: EmojiSuggestion[] = [];
  const others: EmojiSuggestion[] = [];
  for (const { emoji, names, tags } of gemoji) {
    const name =
      names.find(begins) ?? names.find((other) => other.includes(wanted)) ?? (tags.some(begins) && names[0]);
    if (name) (begins(name) ? best : others).push({ id: name, name, native: emoji });
  }
  return [...best.sort((a, b) => a.name.length - b.name.length), ...others];
}
