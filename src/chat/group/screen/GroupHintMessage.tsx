import { useTranslation } from 'react-i18next';
import { parseMessageContent } from '@/model';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { ChatSystemHint, ChatSystemHintText } from '../../message/frames/ChatSystemHint';
import { useMessageContext } from '../../message/MessageContext';

/** A system message in a group, for example about new members. */
export function GroupHintMessage() {
  const { t } = useTranslation();
  const action = parseMessageContent(useMessageContext().message.content);
  const { key, params } = action.type === 'group_hint' ? action : {};
  if (!key) return null;
  return (
    <ChatSystemHint>
      <ChatSystemHintText
        type="sm"
        numberOfLines={3}
        style={{ lineHeight: scaleFontSizeInBrowsers(18) }}
      >
        {t(key, { names: params?.names?.join('、') ?? '' })}
      </ChatSystemHintText>
    </ChatSystemHint>
  );
}
