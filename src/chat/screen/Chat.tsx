import { useNavigation } from 'expo-router';
import { useMemo } from 'react';
import { useRouteParams } from '@/core/routes';
import { createId } from '@/platform/ids';
import { useContact } from '@/roles/contacts';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { useEasterEgg } from '../easter-eggs/useEasterEgg';
import { MessageEditor } from '../message/edit/MessageEditor';
import { ChatBackground } from '../message/frames/ChatBackground';
import { useChat } from '../session';
import { getChatStanding } from './chatStanding';
import { AuditErrorModal } from './dialogs/AuditErrorModal';
import { ErrorModal } from './dialogs/ErrorModal';
import { useRowDialogs } from './dialogs/useRowDialogs';
import { AvoidingViewChat } from './dock/AvoidingViewChat';
import { ChatComposer } from './dock/ChatComposer';
import { useChatDock } from './dock/useChatDock';
import { useQuoting } from './dock/useQuoting';
import { ChatServices } from './effects/ChatServices';
import { useActiveChat } from './effects/useActiveChat';
import { useBotRefresh } from './effects/useBotRefresh';
import { ChatHeader } from './header/ChatHeader';
import { MessageList } from './list/MessageList';
import { ReplyAnnouncement } from './list/ReplyAnnouncement';
import { useDelayedReply } from './list/useDelayedReply';
import { useWarmUpMessages } from './list/useWarmUpMessages';
import { useUnreadDivider } from './unread/useUnreadDivider';

export type ChatRouteParams = {
  /** The role's contact id, which is also the chat's id. */
  id?: string;
  /** The screen from which the user has come. */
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

  const prepareContactForPrompt = useBotRefresh(chatId, contact);
  const chat = useChat({ chatId, initialMessageId: messageId, prepareContactForPrompt });
  const unreadDividerId = useUnreadDivider(chatId, chat.messages);

  const isPainted = useIsPainted(id !== undefined);

  useActiveChat(contact, from);
  const { openers, dialogs } = useRowDialogs({ chatId, chat, contact });
  const dock = useChatDock();
  // Whether this screen is prepared in the background, before the user opens a chat. That saves
  // time, as the composer takes longer to render than the messages.
  const isPreparedScreen = id === undefined && !navigation.isFocused();
  const standing = getChatStanding(contact, isPreparedScreen);
  const warmUpMessages = useWarmUpMessages(isPreparedScreen);
  const easterEgg = useEasterEgg(contact);
  const delayedReply = useDelayedReply(chat, contact);
  const { onQuote, ...quoting } = useQuoting({
    chatId,
    quote: chat.quote,
    messages: chat.messages,
    isLoading: chat.isInitialLoading,
    dock,
  });

  return (
    <ChatBackground background={contact?.background}>
      <ChatHeader
        isGlass={dock.isGlass}
        from={from}
        contact={contact}
        isTyping={chat.status === 'streaming'}
        subtitle={standing.subtitle}
      />
      <AvoidingViewChat>
        <MessageList
          // Remount the list when the sample messages are replaced by real ones.
          key={warmUpMessages ? 'warm-up' : 'chat'}
          chat={
            warmUpMessages ? { ...chat, messages: warmUpMessages, isInitialLoading: false } : chat
          }
          openers={openers}
          contact={contact}
          standing={standing}
          dock={dock}
          unreadDividerId={unreadDividerId}
          targetId={messageId}
          onReachEnd={delayedReply.afterScrolling}
          onQuote={onQuote}
        />
        <ReplyAnnouncement message={chat.messages.at(-1)} contact={contact} />
        <ChatComposer
          chatId={chatId}
          chat={chat}
          contact={contact}
          standing={standing}
          dock={dock}
          quoting={quoting}
          handleGenerate={delayedReply.afterWriting}
          onEasterEggTrigger={easterEgg.trigger}
        />
      </AvoidingViewChat>
      {isPainted ? (
        <>
          {dialogs}
          <MessageEditor key={chatId} editMessage={chat.editMessage} />
          <ErrorModal
            msg={chat.errorMsg}
            handleGenerate={chat.tryAgain}
            onClose={chat.clearErrorMsg}
          />
          <AuditErrorModal msg={chat.auditErrorMsg} onClose={chat.clearErrorMsg} />
          <ChatServices chat={chat} contact={contact} from={from} />
        </>
      ) : null}
      {easterEgg.overlay}
    </ChatBackground>
  );
}
