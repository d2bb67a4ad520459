import { useQuery } from '@tanstack/react-query';
import { router } from 'expo-router';
import { useAtomValue } from 'jotai';
import { Suspense, useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useToday } from '@/core/i18n/useToday';
import { queryKeys } from '@/core/query';
import { contactsAtom } from '@/core/state';
import type { Contact } from '@/model';
import { openChat } from '@/roles/openChat';
import { useUnread } from '@/roles/unread/useUnread';
import type { ScreenPoint } from '@/ui/kit/menu/menuGestures';
import { EmptyState } from '@/ui/kit/shared/EmptyState';
import { ChatsPicture } from '@/ui/pictures/ChatsPicture';
import { AfterPaint } from '../later/AfterPaint';
import { later } from '../later/later';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { useTabBarBadge } from '../tabs/useTabBarBadge';
import { ContactRow } from './ContactRow';
import { GlidingList } from './GlidingList';
import { isOfficialAssistant, listConversations } from './listConversations';
import { MessagesHeader } from './MessagesHeader';
import { NetworkErrorBanner } from './NetworkErrorBanner';
import { useAreFilesKnown } from './useAreFilesKnown';

const ContactMenu = later('ContactMenu');
const MessagesServices = later('MessagesServices');
const RoleMenuModal = later('RoleMenuModal');

/** They are on the screen the sooner for coming without the others. */
const FIRST_ROWS = 6;

/** Lets the empty list stand in the middle. */
const GROW = { flexGrow: 1 };

const showDiscover = () => router.navigate('/discover-role');

function open(contact: Contact): void {
  if (isOfficialAssistant(contact)) router.push('/chat/official-chat');
  else void openChat(contact.id);
}

/** Whether there are announcements. Their own hook, which loads later, asks the server. */
function useHasAnnouncements(): boolean | undefined {
  const { data } = useQuery<unknown[]>({ queryKey: [queryKeys.officialChat], enabled: false });
  return data && data.length > 0;
}

/** All conversations of the user. */
export function Messages() {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const hasAnnouncements = useHasAnnouncements();
  const conversations = useMemo(
    () => listConversations(contacts, hasAnnouncements),
    [contacts, hasAnnouncements],
  );
  const today = useToday();
  const isPainted = useIsPainted();
  const areFilesKnown = useAreFilesKnown();
  const [menu, setMenu] = useState<{ contact: Contact; at: ScreenPoint }>();
  const openMenu = useCallback((contact: Contact, at: ScreenPoint) => setMenu({ contact, at }), []);
  /** Whether the create menu is open; unknown until it has been for the first time. */
  const [isCreating, setIsCreating] = useState<boolean>();
  const { unread, getTotalUnread } = useUnread();
  const unreadCounts = new Map(unread.map(({ contactId, count }) => [contactId, count]));
  useTabBarBadge(getTotalUnread());

  const renderRow = (contact: Contact) => (
    <ContactRow
      contact={contact}
      unreadCount={unreadCounts.get(contact.id) ?? 0}
      showsPicture={isPainted && areFilesKnown}
      today={today}
      t={t}
      onPress={open}
      onOpenMenu={openMenu}
    />
  );

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader
        isMenuOpen={isCreating === true}
        onPressAdd={() => setIsCreating((isOpen) => !isOpen)}
      />
      <AfterPaint>
        <MessagesServices />
      </AfterPaint>
      <GlidingList
        data={isPainted ? conversations : conversations.slice(0, FIRST_ROWS)}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => renderRow(item)}
        contentContainerStyle={GROW}
        windowSize={3}
        ListHeaderComponent={NetworkErrorBanner}
        ListEmptyComponent={
          <EmptyState
            pic={<ChatsPicture />}
            title={t('暂无联系人')}
            description={t('点击右上角添加新联系人')}
            action={{ text: t('添加联系人'), onPress: showDiscover }}
          />
        }
      />
      {isCreating === undefined ? null : (
        <Suspense>
          <RoleMenuModal visible={isCreating} onClose={() => setIsCreating(false)} />
        </Suspense>
      )}
      {menu ? (
        <Suspense>
          <ContactMenu {...menu} row={renderRow(menu.contact)} onClose={() => setMenu(undefined)} />
        </Suspense>
      ) : null}
    </View>
  );
}
