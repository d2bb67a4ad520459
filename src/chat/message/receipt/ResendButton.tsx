import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, DANGER_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { Wrong } from '@/ui/icons';

/** An error icon. With a handler, it is a retry button. */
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
