import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Selected, UnSelected } from '../../icons/marks/choice';
import { SettingGroup } from './SettingGroup';

interface Choice<Value> {
  value: Value;
  label: string;
}

interface ChoiceListProps<Value extends string | number | boolean> {
  /** The name of the list for screen readers. Not visible on the screen. */
  label: string;
  choices: readonly Choice<Value>[];
  value?: Value;
  onChoose: (value: Value) => void;
}

export const ChoiceList = <Value extends string | number | boolean>({
  label,
  choices,
  value,
  onChoose,
}: ChoiceListProps<Value>) => (
  <View role="radiogroup" aria-label={label} className="w-full">
    <SettingGroup>
      {choices.map((choice) => {
        const isChosen = choice.value === value;
        return (
          <Pressable
            key={String(choice.value)}
            accessibilityRole="radio"
            aria-checked={isChosen}
            className="min-h-[52px] flex-row items-center justify-between gap-3 px-4 py-2 focus-visible:-outline-offset-2 active:bg-text/5"
            onPress={() => onChoose(choice.value)}
          >
            <Text
              className={cn(
                'shrink text-[16px] leading-[22px] text-text',
                isChosen && 'font-medium',
              )}
            >
              {choice.label}
            </Text>
            {isChosen ? <Selected /> : <UnSelected />}
          </Pressable>
        );
      })}
    </SettingGroup>
  </View>
);
