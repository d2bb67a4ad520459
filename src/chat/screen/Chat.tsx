import { useLocalSearchParams } from 'expo-router';
import { useCallback, useMemo, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import { useProfile } from '@/core/profile';
import { createId } from '@/platform/ids';
import { useContact } from '@/roles/contacts';
import { ChatLegacyBar } from '../composer/ChatLegacyBar';
import { ChatBackground } from '../message/frames/ChatBackground';
import { useChat } from '../session';
import { getChatStanding } from './chatStanding';
import { AuditErrorModal } from './dialogs/AuditErrorModal';
import { ErrorModal } from './dialogs/ErrorModal';
import { AvoidingViewChat } from './dock/AvoidingViewChat';
import { ChatLegacyComposer } from './dock/ChatLegacyComposer';
import { useActiveChat } from './effects/useActiveChat';
import { useAiContentNotice } from './effects/useAiContentNotice';
import { useBotRefresh } from './effects/useBotRefresh';
import { useSyncContactLastMessage } from './effects/useSyncContactLastMessage';
import { ChatLegacyHeader } from './header/ChatLegacyHeader';
import { MessageList, type MessageListRef } from './list/MessageList';
import { ReplyAnnouncement } from './list/ReplyAnnouncement';
import { useUnreadDivider } from './unread/useUnreadDivider';

/** What opens a chat. */
export type ChatRouteParams = {
  /** The role's contact id, which is the chat's id too. */
  id?: string;
};

/** The chat with one role. */
export function Chat() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { id } = useLocalSearchParams<ChatRouteParams>();
  const chatId = useMemo(() => id || createId(), [id]);
  const { contact } = useContact(chatId);
  const { profile } = useProfile();

  const prepareContactForPrompt = useBotRefresh(chatId, contact);
  const chat = useChat({ chatId, prepareContactForPrompt });
  const unreadDividerId = useUnreadDivider(chatId, chat.messages);

  useActiveChat(contact);
  useAiContentNotice(id);
  useSyncContactLastMessage({
    contact,
    messages: chat.messages,
    userId: profile.id,
    isLoading: chat.isInitialLoading,
  });

  const list = useRef<MessageListRef>(null);
  const scrollToEnd = useCallback(() => void list.current?.scrollToEnd({ animated: !isIos }), []);
  const standing = getChatStanding(contact, id);

  return (
    <ChatBackground background={contact?.background}>
      <ChatLegacyHeader
        title={contact?.name || t('聊天')}
        isTyping={chat.status === 'streaming'}
        subtitle={standing.subtitle}
        busy={contact?.isBusy}
      />
      <AvoidingViewChat>
        <MessageList ref={list} chat={chat} contact={contact} unreadDividerId={unreadDividerId} />
        <ReplyAnnouncement message={chat.messages.at(-1)} contact={contact} />
        <ChatLegacyComposer
          hideComposer={!standing.canWrite}
          blockedStatusText={standing.blockedStatusText}
          composerBannerVariant={standing.isAudit ? 'audit' : 'legacy'}
          bottomInset={bottom}
        >
          <ChatLegacyBar
            draft={chat.draft}
            handleSubmit={chat.handleSubmit}
            blockedStatusText={standing.blockedStatusText}
            onFocus={scrollToEnd}
          />
        </ChatLegacyComposer>
      </AvoidingViewChat>
      <ErrorModal
        msg={chat.errorMsg}
        handleGenerate={chat.handleGenerate}
        onClose={chat.clearErrorMsg}
      />
      <AuditErrorModal msg={chat.auditErrorMsg} onClose={chat.clearErrorMsg} />
    </ChatBackground>
  );
}
