import { Children, type PropsWithChildren } from 'react';
import { ScrollView, View } from 'react-native';
import { Bar } from './Bar';
import { List } from './List';
import { s } from './styles';
import { Err, P } from './text';

interface ListScreenProps extends PropsWithChildren {
  title: string;
  onBack: () => void;
  error?: string;
  /** Says why there are no rows. */
  note?: string;
}

/** A screen that is one list, with `children` as its rows. */
export function ListScreen({ title, onBack, error, note, children }: ListScreenProps) {
  return (
    <View style={s.fill}>
      <Bar title={title} onBack={onBack} />
      <Err>{error}</Err>
      <ScrollView>
        {Children.count(children) > 0 && <List>{children}</List>}
        {note && (
          <View style={s.column}>
            <P center>{note}</P>
          </View>
        )}
      </ScrollView>
    </View>
  );
}
