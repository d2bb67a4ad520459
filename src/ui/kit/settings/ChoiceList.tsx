import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Selected, UnSelected } from '../../icons/marks/choice';
import { SettingGroup } from './SettingGroup';

export interface Choice<Value> {
  value: Value;
  label: string;
  /** A second, smaller line. */
  note?: string;
  disabled?: boolean;
}

export interface ChoiceListProps<Value extends string | number> {
  /** Names the group for screen readers. */
  label: string;
  choices: readonly Choice<Value>[];
  value?: Value;
  onChoose: (value: Value) => void;
  className?: string;
}

/** A card of values of which one holds. */
export const ChoiceList = <Value extends string | number>({
  label,
  choices,
  value,
  onChoose,
  className,
}: ChoiceListProps<Value>) => (
  <View role="radiogroup" aria-label={label} className="w-full">
    <SettingGroup className={className}>
      {choices.map((choice) => {
        const isChosen = choice.value === value;
        return (
          <Pressable
            key={choice.value}
            accessibilityRole="radio"
            aria-checked={isChosen}
            disabled={choice.disabled}
            className={cn(
              'min-h-[52px] flex-row items-center justify-between gap-3 px-4 py-2 focus-visible:-outline-offset-2 active:bg-text/5',
              choice.disabled && 'opacity-50',
            )}
            onPress={() => onChoose(choice.value)}
          >
            <View className="shrink">
              <Text
                className={cn('text-[16px] leading-[22px] text-text', isChosen && 'font-medium')}
              >
                {choice.label}
              </Text>
              {choice.note ? (
                <Text className="text-[13px] leading-[18px] text-text/70">{choice.note}</Text>
              ) : null}
            </View>
            {isChosen ? <Selected /> : <UnSelected />}
          </Pressable>
        );
      })}
    </SettingGroup>
  </View>
);
