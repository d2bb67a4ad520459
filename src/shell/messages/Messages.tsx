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
import { createNearbyComponent, usePreloadArea } from '../later/later';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { ChatListPlaceholder } from './ChatListPlaceholder';
import { ContactRow } from './ContactRow';
import { AnimatedList } from './AnimatedList';
import { GroupListItem } from './GroupListItem';
import { isOfficialAssistant } from './listConversations';
import { useChatMenu, type Chat, type ChatMenuState } from './menu/useChatMenu';
import { useCreateMenu } from './menu/useCreateMenu';
import { MessagesHeader } from './MessagesHeader';
import { NetworkErrorBanner } from './NetworkErrorBanner';
import { useAreFilesReady } from './useAreFilesReady';
import { useConversations } from './useConversations';

const ContactMenu = createNearbyComponent('ContactMenu');
const GroupMenu = createNearbyComponent('GroupMenu');
const MessagesFocusServices = createNearbyComponent('MessagesFocusServices');
const RoleMenuModal = createNearbyComponent('RoleMenuModal');

/**
 * The number of rows in the first render. The remaining rows follow immediately after the first
 * paint, which makes the first paint faster.
 */
const INITIAL_ROW_COUNT = 6;

/** Stretches the content of an empty list to the full height, so that it can be centred. */
const FILL_LIST_STYLE = { flexGrow: 1 };

const openDiscoverTab = () => router.navigate('/discover-role');

function openContact(contact: Contact): void {
  if (isOfficialAssistant(contact)) router.push('/chat/official-chat');
  else void openChat(contact.id);
}

const openGroup = ({ id }: ChatGroup): void => void openChat(id, { isGroup: true });

/**
 * Returns a function that opens an item only while this screen has the focus. A chat opens shortly
 * after the press, so the second press of a double press would open another screen.
 */
function useOpenIfFocused<Item>(open: (item: Item) => void): (item: Item) => void {
  const { isFocused } = useNavigation();
  return useCallback(
    (item) => {
      if (isFocused()) open(item);
    },
    [open, isFocused],
  );
}

interface ChatRowOptions {
  /** Whether the first paint is over. Until then, no images are loaded. */
  isPainted: boolean;
  onOpenContactMenu: (contact: Contact, at: PressPoint) => void;
  onOpenGroupMenu: (group: ChatGroup, at: PressPoint) => void;
}

function useRenderChatRow({ isPainted, onOpenContactMenu, onOpenGroupMenu }: ChatRowOptions) {
  const { t } = useTranslation();
  const pressContact = useOpenIfFocused(openContact);
  const pressGroup = useOpenIfFocused(openGroup);
  const today = useStartOfToday();
  const areFilesReady = useAreFilesReady();
  const { unread } = useUnread();
  const unreadCounts = new Map(unread.map(({ contactId, count }) => [contactId, count]));

  // Read these values once for all rows, because a hook in each row would slow down the app's
  // start.
  const getRowProps = (id: string) => ({
    unreadCount: unreadCounts.get(id) ?? 0,
    shouldShowImage: isPainted && areFilesReady,
    today,
    t,
  });
  return (chat: Chat) =>
    chat.kind === 'group' ? (
      <GroupListItem
        {...getRowProps(chat.group.id)}
        group={chat.group}
        onPress={pressGroup}
        onOpenMenu={onOpenGroupMenu}
      />
    ) : (
      <ContactRow
        {...getRowProps(chat.contact.id)}
        contact={chat.contact}
        onPress={pressContact}
        onOpenMenu={onOpenContactMenu}
      />
    );
}

/** The Messages tab: the list of the user's chats. */
export function Messages() {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const groups = useAtomValue(groupsAtom);
  const { conversations, isLoading } = useConversations();
  usePreloadArea('group', groups.length > 0);
  const isPainted = useIsPainted();
  const createMenu = useCreateMenu();
  const { menu, openContactMenu, openGroupMenu, close } = useChatMenu();
  const renderRow = useRenderChatRow({
    isPainted,
    onOpenContactMenu: openContactMenu,
    onOpenGroupMenu: openGroupMenu,
  });
  const visibleRows = isPainted ? conversations : conversations.slice(0, INITIAL_ROW_COUNT);

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader
        isMenuOpen={createMenu.isOpen}
        hasRedDot={createMenu.hasRedDot}
        onPressAdd={createMenu.toggle}
      />
      <AfterPaint>
        <MessagesFocusServices />
      </AfterPaint>
      <AnimatedList
        data={isLoading ? [] : visibleRows}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => renderRow(item)}
        contentContainerStyle={FILL_LIST_STYLE}
        windowSize={3}
        ListHeaderComponent={NetworkErrorBanner}
        ListEmptyComponent={
          isLoading ? (
            <ChatListPlaceholder count={contacts.length} />
          ) : (
            <EmptyState
              pic={<NoChatsIllustration />}
              title={t('暂无联系人')}
              description={t('点击右上角添加新联系人')}
              action={{ text: t('添加联系人'), onPress: openDiscoverTab }}
            />
          )
        }
      />
      {createMenu.isMounted ? (
        <Suspense>
          <RoleMenuModal visible={createMenu.isOpen} onClose={createMenu.close} />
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

/** The menu that opens after a long press on a chat. */
function SelectedChatMenu({ menu, ...props }: SelectedChatMenuProps) {
  return menu.kind === 'group' ? (
    <GroupMenu {...props} group={menu.group} at={menu.at} />
  ) : (
    <ContactMenu {...props} contact={menu.contact} at={menu.at} />
  );
}
