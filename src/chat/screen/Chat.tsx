import { useNavigation } from 'expo-router';
import { useMemo } from 'react';
import { useRouteParams } from '@/core/routes';
import { createId } from '@/platform/ids';
import { useContact } from '@/roles/contacts';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';
import { useEasterEggAnimation } from '../easter-eggs/useEasterEggAnimation';
import { MessageEditor } from '../message/edit/MessageEditor';
import { ChatBackground } from '../message/frames/ChatBackground';
import { useChat } from '../session';
import { getChatSendPermission } from './chatAvailability';
import { AuditErrorModal } from './modals/AuditErrorModal';
import { ErrorModal } from './modals/ErrorModal';
import { useMessageModals } from './modals/useMessageModals';
import { AvoidingViewChat } from './layout/AvoidingViewChat';
import { ChatComposer } from './layout/ChatComposer';
import { useChatLayout } from './layout/useChatLayout';
import { useQuotedMessage } from './layout/useQuotedMessage';
import { ChatTasksAfterFirstPaint } from './effects/ChatTasksAfterFirstPaint';
import { useMarkChatAsReadOnFocus } from './effects/useMarkChatAsReadOnFocus';
import { useRefreshRoleOnOpen } from './effects/useRefreshRoleOnOpen';
import { ChatHeader } from './header/ChatHeader';
import { MessageList } from './list/MessageList';
import { ScreenReaderReplyAnnouncer } from './list/ScreenReaderReplyAnnouncer';
import { useRequestReplyWhenUserIsIdle } from './list/useRequestReplyWhenUserIsIdle';
import { useFakeMessagesToPreloadRows } from './list/useFakeMessagesToPreloadRows';
import { useUnreadDivider } from './unread/useUnreadDivider';

export type ChatRouteParams = {
  /** The role's contact id, which is also the chat's id. */
  id?: string;
  /** Set to `DISCOVER_ROLE_PAGE_ROUTE` if the chat was opened from a role's page in Discover. */
  from?: string;
  /** The message to scroll to when the chat opens. */
  messageId?: string;
};

/** The screen of a chat with one role. */
export function Chat() {
  const { id, from, messageId } = useRouteParams<ChatRouteParams>();
  const navigation = useNavigation();
  const chatId = useMemo(() => id || createId(), [id]);
  const { contact } = useContact(chatId);

  const prepareContactForPrompt = useRefreshRoleOnOpen(chatId, contact);
  const chat = useChat({ chatId, initialMessageId: messageId, prepareContactForPrompt });
  const unreadDividerId = useUnreadDivider(chatId, chat.messages);

  const isPainted = useIsFirstFramePainted(id !== undefined);

  useMarkChatAsReadOnFocus(contact, from);
  const { messageHandlers, messageModals } = useMessageModals({ chatId, chat, contact });
  const layout = useChatLayout();
  // Whether this screen is rendered in the background before the user opens a chat. The composer is
  // then ready, so the chat opens faster.
  const isHiddenPreloadedScreen = id === undefined && !navigation.isFocused();
  const availability = getChatSendPermission(contact, isHiddenPreloadedScreen);
  const sampleMessages = useFakeMessagesToPreloadRows(isHiddenPreloadedScreen);
  const easterEgg = useEasterEggAnimation(contact);
  const delayedReply = useRequestReplyWhenUserIsIdle(chat, contact);
  const { onQuote, ...quoting } = useQuotedMessage({
    chatId,
    quoteAtom: chat.quote,
    layout,
  });

  return (
    <ChatBackground background={contact?.background}>
      <ChatHeader
        isGlass={layout.isGlass}
        from={from}
        contact={contact}
        isTyping={chat.status === 'streaming'}
        subtitle={availability.subtitle}
      />
      <AvoidingViewChat>
        <MessageList
          // Create a new list when the real messages replace the sample messages.
          key={sampleMessages ? 'warm-up' : 'chat'}
          chat={
            sampleMessages ? { ...chat, messages: sampleMessages, isInitialLoading: false } : chat
          }
          messageHandlers={messageHandlers}
          contact={contact}
          availability={availability}
          layout={layout}
          unreadDividerId={unreadDividerId}
          targetId={messageId}
          onReachEnd={delayedReply.afterScrolling}
          onQuote={onQuote}
        />
        <ScreenReaderReplyAnnouncer message={chat.messages.at(-1)} contact={contact} />
        <ChatComposer
          chatId={chatId}
          chat={chat}
          contact={contact}
          availability={availability}
          layout={layout}
          quoteProps={quoting}
          handleGenerate={delayedReply.afterWriting}
          onEasterEggTrigger={easterEgg.trigger}
        />
      </AvoidingViewChat>
      {isPainted ? (
        <>
          {messageModals}
          <MessageEditor key={chatId} editMessage={chat.editMessage} />
          <ErrorModal
            msg={chat.errorMsg}
            handleGenerate={chat.tryAgain}
            onClose={chat.clearErrorMsg}
          />
          <AuditErrorModal msg={chat.auditErrorMsg} onClose={chat.clearErrorMsg} />
          <ChatTasksAfterFirstPaint chat={chat} contact={contact} from={from} />
        </>
      ) : null}
      {easterEgg.overlay}
    </ChatBackground>
  );
}
