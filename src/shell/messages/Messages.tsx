import { notifyManager, useQueryClient } from '@tanstack/react-query';
import { router, useNavigation } from 'expo-router';
import { Suspense, useCallback, useMemo, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { queryKeys } from '@/core/query';
import {
  contactsAtom,
  groupPlusRedDotSeenAtom,
  groupsAtom,
  useAtom,
  useAtomValue,
} from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { arePreviewsAwaitedAtom } from '@/roles/contacts/awaitedPreviews';
import { openChat } from '@/roles/openChat';
import { useUnread } from '@/roles/unread/useUnread';
import type { ScreenPoint } from '@/ui/kit/menu/menuGestures';
import { EmptyState } from '@/ui/kit/shared/EmptyState';
import { ChatsPicture } from '@/ui/pictures/ChatsPicture';
import { AfterPaint } from '../later/AfterPaint';
import { later, useReadAhead } from '../later/later';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { ArrivingChats } from './ArrivingChats';
import { ContactRow } from './ContactRow';
import { GlidingList } from './GlidingList';
import { GroupListItem } from './GroupListItem';
import {
  isOfficialAssistant,
  listConversations,
  listPlacedRoles,
  type Conversation,
} from './listConversations';
import { MessagesHeader } from './MessagesHeader';
import { NetworkErrorBanner } from './NetworkErrorBanner';
import { useAreFilesKnown } from './useAreFilesKnown';

const ContactMenu = later('ContactMenu');
const GroupMenu = later('GroupMenu');
const MessagesInView = later('MessagesInView');
const RoleMenuModal = later('RoleMenuModal');

/** The first paint draws only these; the others follow. */
const FIRST_ROWS = 6;

/** Lets the empty list stand in the middle. */
const GROW = { flexGrow: 1 };

const showDiscover = () => router.navigate('/discover-role');

function open(contact: Contact): void {
  if (isOfficialAssistant(contact)) router.push('/chat/official-chat');
  else void openChat(contact.id);
}

const openGroup = ({ id }: ChatGroup): void => void openChat(id, { isGroup: true });

/**
 * Ignores presses once another screen covers the list: a chat opens a moment after its press, and
 * the row still hears a second tap.
 */
function useWhileInFront<Item>(act: (item: Item) => void): (item: Item) => void {
  const { isFocused } = useNavigation();
  return useCallback((item) => (isFocused() ? act(item) : undefined), [act, isFocused]);
}

/** Whether there are announcements. Their own hook, which loads later, asks the server. */
function useHasAnnouncements(): boolean | undefined {
  const client = useQueryClient();
  const cache = client.getQueryCache();
  const follow = useCallback(
    (tell: () => void) => cache.subscribe(notifyManager.batchCalls(tell)),
    [cache],
  );
  const read = () => client.getQueryData<unknown[]>([queryKeys.officialChat]);
  const announcements = useSyncExternalStore(follow, read);
  return announcements && announcements.length > 0;
}

/** All conversations of the user. */
export function Messages() {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const groups = useAtomValue(groupsAtom);
  const hasAnnouncements = useHasAnnouncements();
  const arePreviewsAwaited = useAtomValue(arePreviewsAwaitedAtom);
  const { conversations, isArriving } = useMemo(() => {
    const placed = listPlacedRoles(contacts, arePreviewsAwaited);
    return {
      // All come at once.
      isArriving: placed.length < contacts.length && placed.every(isOfficialAssistant),
      conversations: listConversations(placed, groups, hasAnnouncements),
    };
  }, [contacts, groups, hasAnnouncements, arePreviewsAwaited]);
  useReadAhead('group', groups.length > 0);
  const pressContact = useWhileInFront(open);
  const pressGroup = useWhileInFront(openGroup);
  const today = useStartOfToday();
  const isPainted = useIsPainted();
  const areFilesKnown = useAreFilesKnown();
  const [menu, setMenu] = useState<{ at: ScreenPoint; contact?: Contact; group?: ChatGroup }>();
  const openMenu = useCallback((contact: Contact, at: ScreenPoint) => setMenu({ contact, at }), []);
  const openGroupMenu = useCallback(
    (group: ChatGroup, at: ScreenPoint) => setMenu({ group, at }),
    [],
  );
  /** Whether the create menu is open; unknown until it has been for the first time. */
  const [isCreating, setIsCreating] = useState<boolean>();
  const [isPlusSeen, setIsPlusSeen] = useAtom(groupPlusRedDotSeenAtom);
  const pressAdd = () => {
    if (!isPlusSeen) setIsPlusSeen(true);
    setIsCreating((isOpen) => !isOpen);
  };
  const { unread } = useUnread();
  const unreadCounts = new Map(unread.map(({ contactId, count }) => [contactId, count]));

  const getRowProps = (id: string) => ({
    unreadCount: unreadCounts.get(id) ?? 0,
    showsPicture: isPainted && areFilesKnown,
    today,
    t,
  });
  const renderContact = (contact: Contact) => (
    <ContactRow
      {...getRowProps(contact.id)}
      contact={contact}
      onPress={pressContact}
      onOpenMenu={openMenu}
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
  const renderRow = (item: Conversation) =>
    item.kind === 'group' ? renderGroup(item.group) : renderContact(item.contact);
  const closeMenu = () => setMenu(undefined);

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader
        isMenuOpen={isCreating === true}
        hasNews={!isPlusSeen}
        onPressAdd={pressAdd}
      />
      <AfterPaint>
        <MessagesInView />
      </AfterPaint>
      <GlidingList
        data={isArriving ? [] : conversations.slice(0, isPainted ? undefined : FIRST_ROWS)}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => renderRow(item)}
        contentContainerStyle={GROW}
        windowSize={3}
        ListHeaderComponent={NetworkErrorBanner}
        ListEmptyComponent={
          isArriving ? (
            <ArrivingChats count={contacts.length} />
          ) : (
            <EmptyState
              pic={<ChatsPicture />}
              title={t('暂无联系人')}
              description={t('点击右上角添加新联系人')}
              action={{ text: t('添加联系人'), onPress: showDiscover }}
            />
          )
        }
      />
      {isCreating === undefined ? null : (
        <Suspense>
          <RoleMenuModal visible={isCreating} onClose={() => setIsCreating(false)} />
        </Suspense>
      )}
      {menu ? (
        <Suspense>
          {menu.contact ? (
            <ContactMenu
              contact={menu.contact}
              at={menu.at}
              row={renderContact(menu.contact)}
              onClose={closeMenu}
            />
          ) : null}
          {menu.group ? (
            <GroupMenu
              group={menu.group}
              at={menu.at}
              row={renderGroup(menu.group)}
              onClose={closeMenu}
            />
          ) : null}
        </Suspense>
      ) : null}
    </View>
  );
}
