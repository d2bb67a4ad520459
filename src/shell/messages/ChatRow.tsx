import { router, useNavigation } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import type { ChatGroup, Contact } from '@/model';
import { openChat } from '@/roles/openChat';
import { useUnread } from '@/roles/unread/useUnread';
import type { PressPoint } from '@/ui/kit/menu/openMenuAtPress';
import { ContactRow } from './ContactRow';
import { GroupListItem } from './GroupListItem';
import { isOfficialAssistant, type Chat } from './listConversations';
import { useIsFileStorageReady } from './useIsFileStorageReady';

function openContactChat(contact: Contact): void {
  if (isOfficialAssistant(contact)) router.push('/chat/official-chat');
  else void openChat(contact.id);
}

const openGroupChat = ({ id }: ChatGroup): void => void openChat(id);

/**
 * Returns a function that opens an item only while this screen has the focus. Otherwise, a double
 * press could open two screens.
 */
function useOpenItemIfScreenFocused<Item>(open: (item: Item) => void): (item: Item) => void {
  const { isFocused } = useNavigation();
  return useCallback(
    (item) => {
      if (isFocused()) open(item);
    },
    [open, isFocused],
  );
}

/**
 * Returns the values that every row of the list needs, such as the translation function `t`. Call
 * this hook once, in the list: hooks in each row would slow down the app's start. The functions
 * stay the same between renders, because the rows are memoised.
 */
export function useSharedChatRowData(isFirstFramePainted: boolean) {
  const { t } = useTranslation();
  const today = useStartOfToday();
  const isFileStorageReady = useIsFileStorageReady();
  const { unread } = useUnread();
  return {
    t,
    today,
    // Images would delay the first paint. Images that are stored on the device also need the file
    // storage.
    shouldShowImage: isFirstFramePainted && isFileStorageReady,
    unreadCounts: new Map(unread.map(({ contactId, count }) => [contactId, count])),
    onPressContact: useOpenItemIfScreenFocused(openContactChat),
    onPressGroup: useOpenItemIfScreenFocused(openGroupChat),
  };
}

interface ChatRowProps {
  chat: Chat;
  shared: ReturnType<typeof useSharedChatRowData>;
  onOpenContactMenu: (contact: Contact, at: PressPoint) => void;
  onOpenGroupMenu: (group: ChatGroup, at: PressPoint) => void;
}

/**
 * A row in the list of chats. Renders again whenever the list does, which is fast, because
 * `ContactRow` and `GroupListItem` are memoised.
 */
export function ChatRow({ chat, shared, onOpenContactMenu, onOpenGroupMenu }: ChatRowProps) {
  const { unreadCounts, onPressContact, onPressGroup, ...rowProps } = shared;
  return chat.kind === 'group' ? (
    <GroupListItem
      {...rowProps}
      group={chat.group}
      unreadCount={unreadCounts.get(chat.group.id) ?? 0}
      onPress={onPressGroup}
      onOpenMenu={onOpenGroupMenu}
    />
  ) : (
    <ContactRow
      {...rowProps}
      contact={chat.contact}
      unreadCount={unreadCounts.get(chat.contact.id) ?? 0}
      onPress={onPressContact}
      onOpenMenu={onOpenContactMenu}
    />
  );
}
