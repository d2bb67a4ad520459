import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { AddIcon, MinusIcon } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';

const MOST = 10;
const TOAST = { id: 'response-settings-error' };

interface BubbleCountStepperProps {
  range: Contact['msgRange'];
  onChange: (range: [number, number]) => void;
}

/** How many bubbles a role may send in one reply. */
export function BubbleCountStepper({ range, onChange }: BubbleCountStepperProps) {
  const { t } = useTranslation();
  const [least = 1, most = 5] = range ?? [];

  const change = (next: number) => {
    if (next < 1) toast.error(t('最少回复1条'), TOAST);
    else if (next > MOST) toast.error(t('最多回复10条'), TOAST);
    else onChange([least, next]);
  };

  const button = 'h-11 w-11 items-center justify-center active:opacity-60';
  return (
    <View className="-mr-1.5 flex-row items-center">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('减少数量')}
        className={button}
        onPress={() => change(most - 1)}
      >
        <MinusIcon />
      </Pressable>
      <ThemedText aria-live="polite" className="min-w-7 text-center font-medium">
        {most}
      </ThemedText>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('增加数量')}
        className={button}
        onPress={() => change(most + 1)}
      >
        <AddIcon />
      </Pressable>
    </View>
  );
}
