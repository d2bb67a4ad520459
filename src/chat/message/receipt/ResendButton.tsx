import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, DANGER_TEXT, ThemedText } from '@/ui/kit';
import { Wrong } from '@/ui/icons';

/** Something did not get through; a press tries it again, where that can be done. */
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
        <ThemedText type="xs" className={DANGER_TEXT}>
          {t('重试')}
        </ThemedText>
      ) : null}
    </Button>
  );
}
