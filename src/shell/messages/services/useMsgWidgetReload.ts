import { useEffect } from 'react';
import { AppState } from 'react-native';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import { getMsgWidgetData, syncSpecificDataToWidget, type WidgetConversation } from '@/core/widget';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';

/** Invites a user who has no roles yet. */
const getInvitation = (): WidgetConversation => ({
  // The widget may compare this name.
  id: 'tascal',
  name: 'tascal',
  avatar: 'icon',
  lastMessage: i18n.t('快来和你AI好友聊天吧~'),
  lastMessageRole: 'assistant',
  lastMessageType: 'text',
});

/** The role that wrote last, with its message. */
export function chooseWidgetConversation(contacts: Contact[]): WidgetConversation | undefined {
  const roles = contacts.filter(({ id }) => id !== OFFICIAL_ASSISTANT_ID);
  if (roles.length === 0) return getInvitation();
  const timeOf = ({ lastAssistantMessage }: Contact) => lastAssistantMessage?.lastMessageTime ?? 0;
  const [latest] = roles
    .filter(({ lastAssistantMessage }) => lastAssistantMessage)
    .sort((a, b) => timeOf(b) - timeOf(a));
  if (!latest?.lastAssistantMessage) return undefined;
  const { id, name, avatar, lastAssistantMessage } = latest;
  return { id, name, avatar, ...lastAssistantMessage };
}

async function reloadWidget(): Promise<void> {
  const conversation = chooseWidgetConversation(getContacts());
  if (conversation) {
    await syncSpecificDataToWidget('message', await getMsgWidgetData(conversation));
  }
}

/** Gives the home-screen widget the newest message whenever the app comes or goes. */
export function useMsgWidgetReload(): void {
  useEffect(() => {
    let previous = AppState.currentState;
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active' || previous === 'active') void reloadWidget();
      previous = state;
    });
    return () => subscription.remove();
  }, []);
}
