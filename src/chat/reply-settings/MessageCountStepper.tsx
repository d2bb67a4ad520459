import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { AddIcon, MinusIcon } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';

const MAX_MESSAGES_PER_REPLY = 10;
const ERROR_TOAST = { id: 'response-settings-error' };

interface MessageCountStepperProps {
  /** The min and max number of messages in one reply. */
  range: Contact['msgRange'];
  onChange: (range: [number, number]) => void;
}

/** Buttons that change the max number of messages in one reply of a role. */
export function MessageCountStepper({ range, onChange }: MessageCountStepperProps) {
  const { t } = useTranslation();
  const [min = 1, max = 5] = range ?? [];

  const change = (newMax: number) => {
    if (newMax < 1) toast.error(t('最少回复1条'), ERROR_TOAST);
    else if (newMax > MAX_MESSAGES_PER_REPLY) toast.error(t('最多回复10条'), ERROR_TOAST);
    else onChange([min, newMax]);
  };

  const button = 'h-11 w-11 items-center justify-center active:opacity-60';
  return (
    <View className="-mr-1.5 flex-row items-center">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('减少数量')}
        className={button}
        onPress={() => change(max - 1)}
      >
        <MinusIcon />
      </Pressable>
      <ThemedText aria-live="polite" className="min-w-7 text-center font-medium">
        {max}
      </ThemedText>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('增加数量')}
        className={button}
        onPress={() => change(max + 1)}
      >
        <AddIcon />
      </Pressable>
    </View>
  );
}
