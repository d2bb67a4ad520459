import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, DANGER_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { Wrong } from '@/ui/icons';

/** An error icon. If `onPress` is defined, the icon is a button that sends the message again. */
export function ResendButton({ onPress }: { onPress?: () => void }) {
  const { t } = useTranslation();
  return (
    <Button
      accessibilityLabel={t('发送失败，重试')}
      className="-my-2 min-h-11 min-w-11 flex-col gap-1"
      disabled={!onPress}
      onPress={onPress}
    >
      <Wrong />
      {onPress ? (
        <ThemedText type="xs" className={DANGER_TEXT_CLASS}>
          {t('重试')}
        </ThemedText>
      ) : null}
    </Button>
  );
}
