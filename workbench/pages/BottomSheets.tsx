/*
 * Opens bottom sheets of differing height and content, one button for each. The page keeps the
 * name of the open sheet, so at most one is visible, and onClose clears it.
 */
import { useState } from 'react';
import { BottomSheetModal, Button, DravelBottomSheetModalFlatList, useBottomSheetContext } from '../../chat';
import { people } from '../../clients/chat/testing';
import { PersonRow } from '../PersonRow';
import { State, States } from '../States';

/**
 * The page takes rows out for the list and spreads what remains onto BottomSheetModal, so any
 * other field added here must be a prop of the modal.
 */
const SHEETS = {
  'Two snap points': { rows: 30 },
  'As high as its content': { enableDynamicSizing: true, height: 424, rows: 3 },
  'Content after the slide': { height: 338, lazy: true, rows: 30 },
  'One snap point': { height: 2000, rows: 30 },
};

/**
 * Has to be rendered inside the modal, whose context supplies close. The people repeat once rows
 * exceeds their number, hence keys made from the index and not from the user.
 */
function People({ rows }: { rows: number }) {
  const { close } = useBottomSheetContext();
  const everyone = Object.values(people);
  return (
    <DravelBottomSheetModalFlatList
      data={Array.from({ length: rows }, (_, index) => everyone[index % everyone.length] ?? people.max)}
      keyExtractor={(_, index) => `${index}`}
      renderItem={({ item }) => <PersonRow onPress={() => close()} user={item} />}
    />
  );
}

export default function BottomSheets() {
  const [shown, setShown] = useState<string>();
  return (
    <States>
      {Object.entries(SHEETS).map(([name, { rows, ...sheet }]) => (
        <State key={name} name={name}>
          <Button label="Open" onPress={() => setShown(name)} type="outline" variant="secondary" />
          <BottomSheetModal {...sheet} onClose={() => setShown(undefined)} visible={shown === name}>
            <People rows={rows} />
          </BottomSheetModal>
        </State>
      ))}
    </States>
  );
}
