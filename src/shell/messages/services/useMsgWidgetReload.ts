import { useEffect } from 'react';
import { AppState } from 'react-native';
import { runInBackground } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import {
  getMsgWidgetData,
  syncSpecificDataToWidget,
  type HomeScreenWidgetChat,
} from '@/core/widget';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';

/** Returns an invitation to chat. The home-screen widget shows it to users who have no roles. */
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
 * Returns the chat that the widget shows: the one with the newest message from a role. Returns
 * undefined if no role has sent a message yet.
 */
export function findChatToShowInWidget(contacts: Contact[]): HomeScreenWidgetChat | undefined {
  const roles = contacts.filter(({ id }) => id !== OFFICIAL_ASSISTANT_ID);
  if (roles.length === 0) return getPlaceholderChatForWidget();
  const getReplyTime = ({ lastAssistantMessage }: Contact) =>
    lastAssistantMessage?.lastMessageTime ?? 0;
  const [latest] = roles
    .filter(({ lastAssistantMessage }) => lastAssistantMessage)
    .sort((a, b) => getReplyTime(b) - getReplyTime(a));
  if (!latest?.lastAssistantMessage) return undefined;
  const { id, name, avatar, lastAssistantMessage } = latest;
  return { id, name, avatar, ...lastAssistantMessage };
}

async function reloadWidget(): Promise<void> {
  const conversation = findChatToShowInWidget(getContacts());
  if (!conversation) return;
  const data = await getMsgWidgetData(conversation);
  await syncSpecificDataToWidget('message', data);
}

/** Updates the home-screen widget whenever the app enters or leaves the foreground. */
export function useMsgWidgetReload(): void {
  useEffect(() => {
    let previousState = AppState.currentState;
    const subscription = AppState.addEventListener('change', (state) => {
      const hasEntered = state === 'active';
      const hasLeft = previousState === 'active';
      previousState = state;
      if (hasEntered || hasLeft) {
        runInBackground(reloadWidget(), { module: 'messages', operation: 'reloadWidget' });
      }
    });
    return () => subscription.remove();
  }, []);
}
