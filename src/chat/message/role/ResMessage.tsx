import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { StoredAction } from '@/model';
import { Sticker } from '../content/Sticker';
import { summarizeMessage } from '../content/summarizeMessage';
import { ChatSystemHint, ChatSystemHintText } from '../frames/ChatSystemHint';
import { StatusMsg } from '../frames/StatusMsg';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { RoleTextBubble } from './RoleTextBubble';

interface ResMessageProps {
  m: StoredAction;
  error?: boolean;
  name?: string;
}

/** What a role's message shows, by the kind of its action. */
export const ResMessage = memo(function ResMessage({ m, error, name }: ResMessageProps) {
  const { t } = useTranslation();
  const { message, contact } = useMessageContext();
  const displayName = name || t('对方');

  switch (m.type) {
    case 'tap':
    case 'pat_user':
      return (
        <StatusMsg
          content={t('{{name}}拍了拍我{{suffix}}', { name: displayName, suffix: m.suffix ?? '' })}
        />
      );
    case 'recalled_message':
      return m.source === 'assistant_generated' ? (
        <ChatSystemHint>
          <ChatSystemHintText type="sm" style={{ lineHeight: 18 }}>
            {t('“{{name}}”撤回了一条消息', { name: displayName })}
          </ChatSystemHintText>
        </ChatSystemHint>
      ) : null;
    case 'call_record':
    case 'user_image':
      return null;
  }

  return (
    <View className="flex-row items-center gap-2">
      {m.type === 'sticker' && m.image ? (
        <Sticker key={message.id} sticker={m} />
      ) : (
        <RoleTextBubble
          content={m.type === 'text' ? (m.content ?? '') : summarizeMessage(message, contact)}
          error={error}
        />
      )}
      <MsgTag />
    </View>
  );
});
