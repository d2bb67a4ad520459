import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

interface OlderMessagesProps {
  isLoading: boolean;
  hasFailed: boolean;
  /**
   * Whether to show the note that there are no more messages. Only true in long chats whose
   * messages are all loaded.
   */
  isStartOfChat: boolean;
  onRetry: () => void;
}

/**
 * The row above the first message. Shows a loading indicator, a retry button, or a note that there
 * are no more messages. Its height is constant, so that the messages do not move.
 */
export function OlderMessagesRow({
  isLoading,
  hasFailed,
  isStartOfChat,
  onRetry,
}: OlderMessagesProps) {
  const { t } = useTranslation();
  const content = () => {
    if (isLoading) return <ThemedActivityIndicator size="small" variant="muted" />;
    if (hasFailed) {
      return (
        <Button className="min-h-11 px-4" onPress={onRetry}>
          <ThemedText type="sm" className="text-text/70">
            {t('加载失败，点击重试')}
          </ThemedText>
        </Button>
      );
    }
    if (!isStartOfChat) return null;
    return (
      <ThemedText type="sm" className="text-text/70">
        {t('没有更多消息了')}
      </ThemedText>
    );
  };
  return <View className="min-h-11 items-center justify-center">{content()}</View>;
}
