/** A list whose rows all have the height that `getItemLayout` gives. */
export { FlatList as EvenList } from 'react-native';
