import { TEXTS } from '../texts';
import { Field } from '../ui/Field';

export function GroupNameField({ name, onChange }: { name: string; onChange: (name: string) => void }) {
  const label = TEXTS.group.name;
  return <Field aria-label={label} placeholder={label} maxLength={40} value={name} onChangeText={onChange} />;
}
