import { router, useNavigation } from 'expo-router';
import { Suspense, useCallback, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { contactsAtom, groupsAtom, useAtomValue } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { openChat } from '@/roles/openChat';
import { useUnread } from '@/roles/unread/useUnread';
import type { PressPoint } from '@/ui/kit/menu/getMenuGestureProps';
import { EmptyState } from '@/ui/kit/shared/EmptyState';
import { NoChatsIllustration } from '@/ui/illustrations/NoChatsIllustration';
import { AfterPaint } from '../later/AfterPaint';
import { createPreloadedComponent, usePreloadFeatureChunk } from '../later/lazyComponents';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';
import { ChatListPlaceholder } from './ChatListPlaceholder';
import { ContactRow } from './ContactRow';
import { AnimatedList } from './AnimatedList';
import { GroupListItem } from './GroupListItem';
import { isOfficialAssistant } from './listConversations';
import { useChatMenu, type Chat, type ChatMenuState } from './menu/useChatMenu';
import { usePlusButtonMenu } from './menu/usePlusButtonMenu';
import { MessagesHeader } from './MessagesHeader';
import { NetworkErrorBanner } from './NetworkErrorBanner';
import { useIsFileStorageReady } from './useIsFileStorageReady';
import { useConversations } from './useConversations';

const ContactMenu = createPreloadedComponent('ContactMenu');
const GroupMenu = createPreloadedComponent('GroupMenu');
const MessagesTabBackgroundTasks = createPreloadedComponent('MessagesTabBackgroundTasks');
const RoleMenuModal = createPreloadedComponent('RoleMenuModal');

/**
 * The number of rows in the first render. The remaining rows follow immediately after the first
 * paint, which makes the first paint faster.
 */
const INITIAL_ROW_COUNT = 6;

/** Stretches the content of an empty list to the full height, so that it can be centred. */
const FILL_LIST_STYLE = { flexGrow: 1 };

const openDiscoverTab = () => router.navigate('/discover-role');

function openContactChat(contact: Contact): void {
  if (isOfficialAssistant(contact)) router.push('/chat/official-chat');
  else void openChat(contact.id);
}

const openGroupChat = ({ id }: ChatGroup): void => void openChat(id, { isGroup: true });

/**
 * Returns a function that opens an item only while this screen has the focus. A chat opens shortly
 * after the press, so the second press of a double press would open another screen.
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
 * Returns the values that every row of the list needs. The rows do not read these values
 * themselves, because a hook in each row would slow down the app's start.
 */
function usePropsForAllChatRows(isFirstFramePainted: boolean) {
  const { t } = useTranslation();
  const today = useStartOfToday();
  const isFileStorageReady = useIsFileStorageReady();
  const { unread } = useUnread();
  return {
    t,
    today,
    /** Until the first paint is over, no images are loaded. */
    shouldShowImage: isFirstFramePainted && isFileStorageReady,
    unreadCounts: new Map(unread.map(({ contactId, count }) => [contactId, count])),
    onPressContact: useOpenItemIfScreenFocused(openContactChat),
    onPressGroup: useOpenItemIfScreenFocused(openGroupChat),
  };
}

interface ChatRowProps {
  chat: Chat;
  context: ReturnType<typeof usePropsForAllChatRows>;
  onOpenContactMenu: (contact: Contact, at: PressPoint) => void;
  onOpenGroupMenu: (group: ChatGroup, at: PressPoint) => void;
}

function ChatRow({ chat, context, onOpenContactMenu, onOpenGroupMenu }: ChatRowProps) {
  const { t, today, shouldShowImage, unreadCounts, onPressContact, onPressGroup } = context;
  const sharedProps = { t, today, shouldShowImage };
  return chat.kind === 'group' ? (
    <GroupListItem
      {...sharedProps}
      group={chat.group}
      unreadCount={unreadCounts.get(chat.group.id) ?? 0}
      onPress={onPressGroup}
      onOpenMenu={onOpenGroupMenu}
    />
  ) : (
    <ContactRow
      {...sharedProps}
      contact={chat.contact}
      unreadCount={unreadCounts.get(chat.contact.id) ?? 0}
      onPress={onPressContact}
      onOpenMenu={onOpenContactMenu}
    />
  );
}

/** Shown instead of the list while the chats are loading, and if there are none. */
function NoChats({ isLoading }: { isLoading: boolean }) {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  if (isLoading) return <ChatListPlaceholder count={contacts.length} />;
  return (
    <EmptyState
      pic={<NoChatsIllustration />}
      title={t('暂无联系人')}
      description={t('点击右上角添加新联系人')}
      action={{ text: t('添加联系人'), onPress: openDiscoverTab }}
    />
  );
}

/** The Messages tab: the list of the user's chats. */
export function Messages() {
  const groups = useAtomValue(groupsAtom);
  const { conversations, isLoading } = useConversations();
  usePreloadFeatureChunk('group', groups.length > 0);
  const isFirstFramePainted = useIsFirstFramePainted();
  const plusMenu = usePlusButtonMenu();
  const { menu, openContactMenu, openGroupMenu, close } = useChatMenu();
  const rowContext = usePropsForAllChatRows(isFirstFramePainted);
  const renderRow = (chat: Chat) => (
    <ChatRow
      chat={chat}
      context={rowContext}
      onOpenContactMenu={openContactMenu}
      onOpenGroupMenu={openGroupMenu}
    />
  );
  const visibleRows = isFirstFramePainted
    ? conversations
    : conversations.slice(0, INITIAL_ROW_COUNT);

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader
        isMenuOpen={plusMenu.isOpen}
        hasRedDot={plusMenu.hasRedDot}
        onPressAdd={plusMenu.toggle}
      />
      <AfterPaint>
        <MessagesTabBackgroundTasks />
      </AfterPaint>
      <AnimatedList
        data={isLoading ? [] : visibleRows}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => renderRow(item)}
        contentContainerStyle={FILL_LIST_STYLE}
        windowSize={3}
        ListHeaderComponent={NetworkErrorBanner}
        ListEmptyComponent={<NoChats isLoading={isLoading} />}
      />
      {plusMenu.isMounted ? (
        <Suspense>
          <RoleMenuModal visible={plusMenu.isOpen} onClose={plusMenu.close} />
        </Suspense>
      ) : null}
      <Suspense>
        {menu ? <SelectedChatMenu menu={menu} row={renderRow(menu)} onClose={close} /> : null}
      </Suspense>
    </View>
  );
}

interface SelectedChatMenuProps {
  menu: ChatMenuState;
  /** A copy of the chat's row, drawn above the dimmed screen. */
  row: ReactNode;
  onClose: () => void;
}

function SelectedChatMenu({ menu, ...props }: SelectedChatMenuProps) {
  return menu.kind === 'group' ? (
    <GroupMenu {...props} group={menu.group} at={menu.at} />
  ) : (
    <ContactMenu {...props} contact={menu.contact} at={menu.at} />
  );
}
