import type { ReactNode } from 'react';
import { FlatList, type FlatListProps, View } from 'react-native';
import { primitives } from '../../theme/tokens/primitives';
import { SearchInput, type SearchInputProps } from '../../ui/inputs/SearchInput';
import { type ListSlots, listStyles } from '../look';
import { BESIDE_KEYBOARD } from './useSearchList';

interface SearchableListProps<Item> extends Omit<FlatListProps<Item>, 'children'> {
  /** Lie over the list. */
  children?: ReactNode;
  /** Without them there is no search box. */
  search?: SearchInputProps;
  slots: ListSlots;
}

/** A list that fills its screen under a search box. */
export function SearchableList<Item>({ children, search, slots, ...list }: SearchableListProps<Item>) {
  const styles = listStyles(slots, primitives.spacing3xl);
  return (
    <View style={styles.container}>
      {search && <SearchInput {...search} />}
      <FlatList
        {...BESIDE_KEYBOARD}
        contentContainerStyle={styles.listContent}
        style={styles.list}
        {...list}
      />
      {children}
    </View>
  );
}
