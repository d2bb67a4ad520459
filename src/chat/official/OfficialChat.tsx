import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { getContacts, setContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { useContact } from '@/roles/contacts';
import {
  defaultAssistant,
  syncOfficialAnnouncementContact,
  useOfficialAnnouncementUnread,
  type AnnouncementItem,
} from '@/roles/official';
import { EmptyState, ListPlaceholder } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { NoNotificationsIllustration } from '@/ui/illustrations';
import { AnnouncementCard } from './AnnouncementCard';
import { ANNOUNCEMENT_NAVBAR_HEIGHT, AnnouncementNavbar } from './AnnouncementNavbar';

const openAnnouncement = (id: string) =>
  router.push({ pathname: '/chat/official-detail', params: { id } });

/**
 * Shows the newest announcement as the last message of the official assistant in the chat list.
 * Does nothing if the list already shows it.
 */
function showNewestAnnouncementInChatList(newest: AnnouncementItem | undefined): void {
  const contacts = getContacts();
  // The user sees all announcements on this screen, so the chat list must not show any as unread.
  const hasUnread = false;
  const updated = syncOfficialAnnouncementContact(contacts, newest, defaultAssistant, hasUnread);
  if (updated !== contacts) setContacts(() => updated);
}

/** Keeps the official assistant's preview in the chat list up to date while this screen is open. */
function useShowNewestAnnouncementInChatList(newest: AnnouncementItem | undefined): void {
  const { contact } = useContact(OFFICIAL_ASSISTANT_ID);
  // Also run this effect when `contact` changes, because loading the contacts can bring back an old
  // preview. This causes no endless loop, because the effect changes only outdated previews.
  useEffect(() => {
    showNewestAnnouncementInChatList(newest);
  }, [newest, contact]);
}

/**
 * Unblocks the official assistant when the user opens its chat. Unlike the chats with roles, this
 * screen has no button to unblock a contact.
 */
function useUnblockOfficialAssistantOnOpen(): void {
  const { contact, updateContact } = useContact(OFFICIAL_ASSISTANT_ID);
  const isBlocked = contact?.blockedByUser;
  useEffect(() => {
    if (isBlocked) updateContact('blockedByUser', false);
  }, [isBlocked, updateContact]);
}

/**
 * The chat of the official assistant, which is a list of announcements. Opening this screen marks
 * all announcements as read.
 */
export function OfficialChat() {
  const { t } = useTranslation();
  const { top } = useHeaderPosition();
  const feed = useOfficialAnnouncementUnread({ markAsRead: true });
  const [isAtTop, setIsAtTop] = useState(true);
  useUnblockOfficialAssistantOnOpen();
  useShowNewestAnnouncementInChatList(feed.announcements[0]);

  return (
    <View className="flex-1 bg-background">
      <AnnouncementNavbar overlay />
      <FlatList
        className="flex-1"
        contentContainerClassName="grow px-4 pb-8"
        data={feed.announcements}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <AnnouncementCard item={item} onPress={() => openAnnouncement(item.id)} />
        )}
        ItemSeparatorComponent={Separator}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setIsAtTop(nativeEvent.contentOffset.y <= 0)}
        ListHeaderComponent={
          <View className="pb-2" style={{ paddingTop: top }}>
            <FadingTitle isVisible={isAtTop} />
          </View>
        }
        ListEmptyComponent={
          <ListPlaceholder
            isLoading={feed.isLoading}
            isError={feed.isError}
            onRetry={() => void feed.refetch()}
            empty={
              <EmptyState
                pic={<NoNotificationsIllustration />}
                title={t('暂无公告')}
                description={t('还没有新的官方消息')}
              />
            }
          />
        }
      />
    </View>
  );
}

/** The title above the announcements. Hidden while the user is reading further down. */
function FadingTitle({ isVisible }: { isVisible: boolean }) {
  const { t } = useTranslation();
  return (
    <Animated.View
      aria-hidden={!isVisible}
      accessibilityElementsHidden={!isVisible}
      importantForAccessibility={isVisible ? 'auto' : 'no-hide-descendants'}
      style={{
        height: ANNOUNCEMENT_NAVBAR_HEIGHT,
        alignItems: 'center',
        justifyContent: 'center',
        opacity: isVisible ? 1 : 0,
        transitionProperty: 'opacity',
        transitionDuration: 150,
      }}
    >
      <Text
        role="heading"
        numberOfLines={1}
        maxFontSizeMultiplier={1.9}
        className="text-[17px] font-semibold leading-[22px] text-text"
      >
        {t('official-assistant-name')}
      </Text>
    </Animated.View>
  );
}

const Separator = () => <View className="h-4" />;
