import { TextInput, type TextInputProps } from 'react-native';
import { C } from './palette';
import { s } from './styles';

export function Field(props: Omit<TextInputProps, 'style' | 'placeholderTextColor'>) {
  return <TextInput {...props} style={s.field} placeholderTextColor={C.soft} />;
}
