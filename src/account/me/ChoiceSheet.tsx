import { Pressable, Text, View } from 'react-native';
import { Checked } from '@/ui/icons';
import { TabSheet } from './TabSheet';

interface ChoiceSheetProps<Value extends string> {
  title: string;
  note?: string;
  choices: readonly { value: Value; label: string }[];
  value: Value;
  onChoose: (value: Value) => void;
  onClose: () => void;
}

/** Offers a few values of a setting; the chosen one holds at once. */
export function ChoiceSheet<Value extends string>({
  title,
  note,
  choices,
  value,
  onChoose,
  onClose,
}: ChoiceSheetProps<Value>) {
  return (
    <TabSheet show title={title} onClose={onClose}>
      {note ? <Text className="mb-2 text-center text-[13px] text-text-muted">{note}</Text> : null}
      <View role="radiogroup" aria-label={title} className="w-full">
        {choices.map((choice) => (
          <Pressable
            key={choice.value}
            accessibilityRole="radio"
            aria-checked={choice.value === value}
            className="min-h-[52px] flex-row items-center justify-between border-b border-border px-2"
            onPress={() => {
              onClose();
              if (choice.value !== value) onChoose(choice.value);
            }}
          >
            <Text className="text-[16px] text-text">{choice.label}</Text>
            <View className="h-5 w-5">{choice.value === value ? <Checked /> : null}</View>
          </Pressable>
        ))}
      </View>
    </TabSheet>
  );
}
