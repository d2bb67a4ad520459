import { ScrollView } from 'react-native';
import { useScrollWhenNeeded } from '../overlay/useScrollWhenNeeded';
import { TabSheet } from '../TabSheet';
import { ThemedText } from '../ThemedText';
import { ChoiceList, type ChoiceListProps } from './ChoiceList';

export interface ChoiceSheetProps<Value extends string | number> extends Omit<
  ChoiceListProps<Value>,
  'label' | 'className'
> {
  title: string;
  note?: string;
  onClose: () => void;
}

/** Offers a few values of a setting. A press closes it, and a new value holds at once. */
export function ChoiceSheet<Value extends string | number>({
  title,
  note,
  value,
  onChoose,
  onClose,
  ...list
}: ChoiceSheetProps<Value>) {
  const scroll = useScrollWhenNeeded();
  return (
    <TabSheet show title={title} onClose={onClose}>
      {note ? (
        <ThemedText type="comment" className="mb-2 px-4 text-center text-text/70">
          {note}
        </ThemedText>
      ) : null}
      <ScrollView {...scroll} className="w-full grow-0">
        <ChoiceList
          {...list}
          label={title}
          value={value}
          onChoose={(next) => {
            onClose();
            if (next !== value) onChoose(next);
          }}
        />
      </ScrollView>
    </TabSheet>
  );
}
