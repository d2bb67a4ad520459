import { useEffect } from 'react';
import { AppState } from 'react-native';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import { showChatInWidget, type HomeScreenWidgetChat } from '@/core/widget';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';

/** Returns an invitation to chat, which the home-screen widget shows instead of a message. */
const getPlaceholderChatForWidget = (): HomeScreenWidgetChat => ({
  // Do not change this id. The widget's native code may use the id to tell this placeholder from a
  // real chat.
  id: 'tascal',
  name: 'tascal',
  avatar: 'icon',
  lastMessage: i18n.t('快来和你AI好友聊天吧~'),
  lastMessageRole: 'assistant',
  lastMessageType: 'text',
});

/**
 * Returns the chat with the newest message from a role. If there is none, returns an invitation to
 * chat, so that the widget does not keep showing a deleted message.
 */
export function findChatToShowInWidget(contacts: Contact[]): HomeScreenWidgetChat {
  const getReplyTime = ({ lastAssistantMessage }: Contact) =>
    lastAssistantMessage?.lastMessageTime ?? 0;
  const [latest] = contacts
    .filter(({ id, lastAssistantMessage }) => id !== OFFICIAL_ASSISTANT_ID && lastAssistantMessage)
    .sort((a, b) => getReplyTime(b) - getReplyTime(a));
  if (!latest?.lastAssistantMessage) return getPlaceholderChatForWidget();
  const { id, name, avatar, lastAssistantMessage } = latest;
  return { id, name, avatar, ...lastAssistantMessage };
}

/** Updates the home-screen widget whenever the app enters or leaves the foreground. */
export function useMsgWidgetReload(): void {
  useEffect(() => {
    let previousState = AppState.currentState;
    const subscription = AppState.addEventListener('change', (state) => {
      const hasEntered = state === 'active';
      const hasLeft = previousState === 'active';
      previousState = state;
      if (hasEntered || hasLeft) void showChatInWidget(findChatToShowInWidget(getContacts()));
    });
    return () => subscription.remove();
  }, []);
}
