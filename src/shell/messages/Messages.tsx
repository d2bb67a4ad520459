import { router, useNavigation } from 'expo-router';
import { Suspense, useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import {
  contactsAtom,
  groupPlusRedDotSeenAtom,
  groupsAtom,
  useAtom,
  useAtomValue,
} from '@/core/state';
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
import { isOfficialAssistant, type Conversation } from './listConversations';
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

/** The chat whose menu is open, and the position where the user pressed its row. */
type OpenChatMenu =
  | { kind: 'contact'; contact: Contact; at: PressPoint }
  | { kind: 'group'; group: ChatGroup; at: PressPoint };

/** The Messages tab: the list of the user's chats. */
export function Messages() {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const groups = useAtomValue(groupsAtom);
  const { conversations, isLoading } = useConversations();
  usePreloadArea('group', groups.length > 0);
  const pressContact = useOpenIfFocused(openContact);
  const pressGroup = useOpenIfFocused(openGroup);
  const today = useStartOfToday();
  const isPainted = useIsPainted();
  const areFilesReady = useAreFilesReady();
  const { unread } = useUnread();
  const unreadCounts = new Map(unread.map(({ contactId, count }) => [contactId, count]));

  const [menu, setMenu] = useState<OpenChatMenu>();
  const closeMenu = () => setMenu(undefined);
  const openContactMenu = useCallback(
    (contact: Contact, at: PressPoint) => setMenu({ kind: 'contact', contact, at }),
    [],
  );
  const openGroupMenu = useCallback(
    (group: ChatGroup, at: PressPoint) => setMenu({ kind: 'group', group, at }),
    [],
  );

  /**
   * Distinguishes "never opened" from "closed", because the code of the create menu loads when the
   * menu is first opened.
   */
  const [createMenu, setCreateMenu] = useState<'never opened' | 'open' | 'closed'>('never opened');
  const [isPlusSeen, setIsPlusSeen] = useAtom(groupPlusRedDotSeenAtom);
  const toggleCreateMenu = () => {
    if (!isPlusSeen) setIsPlusSeen(true);
    setCreateMenu((state) => (state === 'open' ? 'closed' : 'open'));
  };

  const getRowProps = (id: string) => ({
    unreadCount: unreadCounts.get(id) ?? 0,
    shouldShowImage: isPainted && areFilesReady,
    today,
    t,
  });
  const renderContact = (contact: Contact) => (
    <ContactRow
      {...getRowProps(contact.id)}
      contact={contact}
      onPress={pressContact}
      onOpenMenu={openContactMenu}
    />
  );
  const renderGroup = (group: ChatGroup) => (
    <GroupListItem
      {...getRowProps(group.id)}
      group={group}
      onPress={pressGroup}
      onOpenMenu={openGroupMenu}
    />
  );
  const renderRow = (conversation: Conversation) =>
    conversation.kind === 'group'
      ? renderGroup(conversation.group)
      : renderContact(conversation.contact);
  const visibleRows = isPainted ? conversations : conversations.slice(0, INITIAL_ROW_COUNT);

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader
        isMenuOpen={createMenu === 'open'}
        hasRedDot={!isPlusSeen}
        onPressAdd={toggleCreateMenu}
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
      {createMenu === 'never opened' ? null : (
        <Suspense>
          <RoleMenuModal visible={createMenu === 'open'} onClose={() => setCreateMenu('closed')} />
        </Suspense>
      )}
      <Suspense>
        {menu?.kind === 'contact' ? (
          <ContactMenu
            contact={menu.contact}
            at={menu.at}
            row={renderContact(menu.contact)}
            onClose={closeMenu}
          />
        ) : null}
        {menu?.kind === 'group' ? (
          <GroupMenu
            group={menu.group}
            at={menu.at}
            row={renderGroup(menu.group)}
            onClose={closeMenu}
          />
        ) : null}
      </Suspense>
    </View>
  );
}
