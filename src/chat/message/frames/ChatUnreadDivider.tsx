import { useTranslation } from '@/core/i18n/useTranslation';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { ChatSystemHint, ChatSystemHintText } from './ChatSystemHint';

export function ChatUnreadDivider() {
  const { t } = useTranslation();
  return (
    <ChatSystemHint className="pb-4">
      <ChatSystemHintText type="sm" style={{ lineHeight: scaleFontSizeInBrowsers(18) }}>
        {t('以下为尚未阅读的消息')}
      </ChatSystemHintText>
    </ChatSystemHint>
  );
}
