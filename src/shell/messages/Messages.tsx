import { useAtomValue } from 'jotai';
import { Suspense, useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { contactsAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useUnread } from '@/roles/unread/useUnread';
import { EmptyState } from '@/ui/kit/shared/EmptyState';
import { AfterPaint } from '../later/AfterPaint';
import { later } from '../later/later';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { useTabBarBadge } from '../tabs/useTabBarBadge';
import { ContactRow } from './ContactRow';
import { GlidingList } from './GlidingList';
import { listConversations } from './listConversations';
import type { ScreenPoint } from './menu/pointer';
import { MessagesHeader } from './MessagesHeader';
import { NetworkErrorBanner } from './NetworkErrorBanner';
import { openChat } from './openChat';
import { useAreFilesKnown } from './useAreFilesKnown';
import { useToday } from './useToday';

const ContactMenu = later('ContactMenu');
const MessagesServices = later('MessagesServices');

/** They are on the screen the sooner for coming without the others. */
const FIRST_ROWS = 6;

/** Lets the empty list stand in the middle. */
const GROW = { flexGrow: 1 };

/** All conversations of the user. */
export function Messages() {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const conversations = useMemo(() => listConversations(contacts), [contacts]);
  const today = useToday();
  const isPainted = useIsPainted();
  const areFilesKnown = useAreFilesKnown();
  const [menu, setMenu] = useState<{ contact: Contact; at: ScreenPoint }>();
  const openMenu = useCallback((contact: Contact, at: ScreenPoint) => setMenu({ contact, at }), []);
  const { unread, getTotalUnread } = useUnread();
  const unreadCounts = new Map(unread.map(({ contactId, count }) => [contactId, count]));
  useTabBarBadge(getTotalUnread());

  return (
    <View className="flex-1 bg-surface">
      <MessagesHeader />
      <AfterPaint>
        <MessagesServices />
      </AfterPaint>
      <GlidingList
        data={isPainted ? conversations : conversations.slice(0, FIRST_ROWS)}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <ContactRow
            contact={item}
            unreadCount={unreadCounts.get(item.id) ?? 0}
            showsPicture={isPainted && areFilesKnown}
            today={today}
            t={t}
            onPress={openChat}
            onOpenMenu={openMenu}
          />
        )}
        contentContainerStyle={GROW}
        windowSize={3}
        ListHeaderComponent={NetworkErrorBanner}
        ListEmptyComponent={
          <EmptyState title={t('暂无联系人')} description={t('点击右上角添加新联系人')} />
        }
      />
      {menu ? (
        <Suspense>
          <ContactMenu {...menu} onClose={() => setMenu(undefined)} />
        </Suspense>
      ) : null}
    </View>
  );
}
