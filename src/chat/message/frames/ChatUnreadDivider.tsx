import { useTranslation } from '@/core/i18n/useTranslation';
import { textSize } from '@/ui/theme/textSize';
import { ChatSystemHint, ChatSystemHintText } from './ChatSystemHint';

/** Stands above the first message that the user has not seen. */
export function ChatUnreadDivider() {
  const { t } = useTranslation();
  return (
    <ChatSystemHint className="pb-4">
      <ChatSystemHintText type="sm" style={{ lineHeight: textSize(18) }}>
        {t('以下为尚未阅读的消息')}
      </ChatSystemHintText>
    </ChatSystemHint>
  );
}
