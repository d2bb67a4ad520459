import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Linking, ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { runInBackground } from '@/core/diagnostics';
import { openFeedbackPage } from '@/core/feedback';
import { settings } from '@/platform/settings';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

interface ErrorModalProps {
  /** The error message of the last reply. Null hides the modal. */
  msg: string | null;
  onClose: () => void;
  /** Requests the reply again. */
  handleGenerate: () => Promise<void>;
}

/** Shows why a reply has failed, and offers to try again. */
export function ErrorModal({ msg, onClose, handleGenerate }: ErrorModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const title = t('AI回复出错');
  // Keep showing the last message while the modal fades out.
  const [shownMessage, setShownMessage] = useState(msg);
  if (msg && msg !== shownMessage) setShownMessage(msg);

  useEffect(() => {
    if (msg) sensorTrack.view('popup_window_view', { content_info: { id: 'error_ai', title } });
  }, [msg, title]);

  const track = (content: 'feedback' | 'retry') =>
    sensorTrack.click('popup_window_click', { content_info: { id: 'error_ai', title, content } });
  const openFeedback = () => {
    track('feedback');
    void openFeedbackPage();
    onClose();
  };
  const retry = () => {
    // Ignore a second press while the modal fades out.
    if (!msg) return;
    track('retry');
    onClose();
    runInBackground(handleGenerate(), { module: 'ErrorModal', operation: 'retry' });
  };

  return (
    <ModalCenter visible={Boolean(msg)} aria-label={title} onClose={onClose}>
      <ThemedText type="subtitle" role="heading" className="px-8 text-center">
        {title}
      </ThemedText>
      <ScrollView className="my-4 max-h-40 w-full grow-0">
        <ThemedText className="text-center text-text-secondary">{shownMessage}</ThemedText>
      </ScrollView>
      {settings.commonErrorsUrl ? (
        <Button
          accessibilityRole="link"
          text={t('《常见错误原因汇总》')}
          className="mb-2 min-h-11"
          textClassName="font-medium text-primary underline"
          onPress={() =>
            runInBackground(Linking.openURL(settings.commonErrorsUrl), {
              module: 'ErrorModal',
              operation: 'open common errors',
            })
          }
        />
      ) : null}
      <View className="w-full flex-row gap-4">
        {settings.feedbackUrl ? (
          <Button variant="cancel" text={t('去反馈')} className="shrink" onPress={openFeedback} />
        ) : null}
        <Button variant="confirm" text={t('重试')} className="shrink" onPress={retry} />
      </View>
      <Button
        accessibilityLabel={t('关闭')}
        className="absolute right-1 top-1 z-10 h-11 w-11 rounded-full"
        onPress={onClose}
      >
        <TopicModalCloseIcon width={24} height={24} color={rgbToHex(colors.textMuted)} />
      </Button>
    </ModalCenter>
  );
}
