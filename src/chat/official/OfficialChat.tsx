import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { useContact } from '@/roles/contacts';
import { useOfficialAnnouncementUnread } from '@/roles/official';
import { EmptyState, ListPlaceholder } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { NoNotificationsIllustration } from '@/ui/illustrations';
import { AnnouncementCard } from './AnnouncementCard';
import { ANNOUNCEMENT_NAVBAR_HEIGHT, AnnouncementNavbar } from './AnnouncementNavbar';

const openAnnouncement = (id: string) =>
  router.push({ pathname: '/chat/official-detail', params: { id } });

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
