import { View } from 'react-native';
import { cn } from '@/core/app';
import { Button } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';

interface SegmentedControlProps<Value extends string> {
  /** The label of the control for screen readers. */
  label: string;
  choices: readonly { value: Value; title: string }[];
  value: Value;
  onChange: (value: Value) => void;
  /**
   * Whether the control is only as wide as its labels. By default, the control fills the available
   * width.
   */
  isSmall?: boolean;
}

/** A row of buttons, of which exactly one is selected. */
export const SegmentedControl = <Value extends string>({
  label,
  choices,
  value,
  onChange,
  isSmall = false,
}: SegmentedControlProps<Value>) => (
  <View
    role="radiogroup"
    aria-label={label}
    className={cn('flex-row bg-surface', isSmall ? 'rounded-2xl p-[3px]' : 'rounded-[26px] p-1')}
  >
    {choices.map((choice) => {
      const isChosen = choice.value === value;
      return (
        <Button
          key={choice.value}
          accessibilityRole="radio"
          aria-checked={isChosen}
          accessibilityLabel={choice.title}
          hitSlop={isSmall ? { top: 8, bottom: 8 } : undefined}
          className={cn(
            'border',
            isSmall
              ? 'touch-target h-7 overflow-visible rounded-[14px] px-3'
              : 'min-h-11 flex-1 rounded-[22px] px-1',
            isChosen ? 'border-primary bg-primary/50' : 'border-transparent',
          )}
          onPress={() => onChange(choice.value)}
        >
          <FittedText
            className={cn(
              'shrink text-center',
              isSmall ? 'text-[13px]' : 'text-[14px]',
              isChosen ? 'font-medium text-text' : 'text-text/70',
            )}
          >
            {choice.title}
          </FittedText>
        </Button>
      );
    })}
  </View>
);
