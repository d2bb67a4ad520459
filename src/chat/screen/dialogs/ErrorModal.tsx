import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';
import { TopicModalCloseIcon } from '@/ui/icons';
import { rgbToHex, useTheme } from '@/ui/theme';

interface ErrorModalProps {
  /** Why the role's reply failed. */
  msg: string | null;
  onClose: () => void;
  handleGenerate: () => unknown;
}

/** A role's reply has failed; the user can have it try again. */
export function ErrorModal({ msg, onClose, handleGenerate }: ErrorModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const title = t('AI回复出错');

  useEffect(() => {
    if (msg) sensorTrack.view('popup_window_view', { content_info: { id: 'error_ai', title } });
  }, [msg, title]);

  const retry = () => {
    sensorTrack.click('popup_window_click', {
      content_info: { id: 'error_ai', title, content: 'retry' },
    });
    handleGenerate();
    onClose();
  };

  return (
    <ModalCenter visible={Boolean(msg)} onClose={onClose}>
      <Button
        accessibilityLabel={t('关闭')}
        className="absolute right-1 top-1 z-10 h-11 w-11 rounded-full"
        onPress={onClose}
      >
        <TopicModalCloseIcon width={24} height={24} color={rgbToHex(colors.textMuted)} />
      </Button>
      <ThemedText type="subtitle" role="heading" className="px-8 text-center">
        {title}
      </ThemedText>
      <ScrollView className="my-4 max-h-40 w-full grow-0">
        <ThemedText className="text-center text-text-secondary">{msg}</ThemedText>
      </ScrollView>
      <Button variant="confirm" text={t('重试')} onPress={retry} />
    </ModalCenter>
  );
}
