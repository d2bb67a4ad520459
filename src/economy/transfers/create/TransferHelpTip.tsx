import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { HelpIcon } from '@/ui/icons';
import { announceToScreenReader, Button, ThemedText } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';

const HELP_TIP_DURATION_MS = 3000;

/** Controls the help text, which closes automatically after a few seconds. */
export function useTransferHelpVisibility() {
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    if (!isShown) return undefined;
    const timer = setTimeout(() => setIsShown(false), HELP_TIP_DURATION_MS);
    return () => clearTimeout(timer);
  }, [isShown]);
  return {
    isShown,
    toggle: () => setIsShown((current) => !current),
    close: () => setIsShown(false),
  };
}

export function TransferHelpButton({
  isShown,
  onPress,
}: {
  isShown: boolean;
  onPress: () => void;
}) {
  const { t } = useTranslation();
  return (
    <Button
      accessibilityLabel={t('转账帮助')}
      aria-expanded={isShown}
      className="-mr-2 h-11 w-11 rounded-full"
      onPress={onPress}
    >
      <HelpIcon size={28} />
    </Button>
  );
}

/**
 * A tooltip below the help button that explains what a transfer costs. Pressing anywhere closes the
 * tooltip.
 */
export function TransferHelpTip({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { bottom } = useHeaderPosition();
  const text = t('转账数字大小与pirra无关，仅扣除发送消息的pirra金额');
  // iPhones ignore `aria-live`, and the tip closes after a few seconds, so also announce the text.
  useEffect(() => announceToScreenReader(text), [text]);
  return (
    <View className="absolute inset-0 z-20">
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        className="absolute inset-0"
        onPress={onClose}
      />
      <View
        aria-live="polite"
        pointerEvents="none"
        className="absolute right-4 w-[200px] rounded-2xl rounded-tr bg-tooltip-background px-4 py-3"
        style={{ top: bottom - 4 }}
      >
        <ThemedText type="comment" className="text-tooltip-foreground">
          {text}
        </ThemedText>
      </View>
    </View>
  );
}
