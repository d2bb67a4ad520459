import { useTranslation } from 'react-i18next';
import { Button, ThemedText } from '@/ui/kit';
import { Wrong } from '@/ui/icons';

/** The message did not get through; a press sends it again. */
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
      <ThemedText type="xs" className="text-danger">
        {t('重试')}
      </ThemedText>
    </Button>
  );
}
