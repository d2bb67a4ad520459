import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useOfficialAnnouncementUnread } from '@/roles/official';
import { EmptyState, ListStandIn } from '@/ui/kit';
import { useHeaderPlace } from '@/ui/kit/headerPlace';
import { NoticesPicture } from '@/ui/pictures';
import { AnnouncementCard } from './AnnouncementCard';
import { AnnouncementNavbar, BAR_HEIGHT } from './AnnouncementNavbar';
import { useOfficialAssistant } from './useOfficialAssistant';

const openAnnouncement = (id: string) =>
  router.push({ pathname: '/chat/official-detail', params: { id } });

/** The official assistant's announcements, which count as read from now on. */
export function OfficialChat() {
  const { t } = useTranslation();
  const { top } = useHeaderPlace();
  const feed = useOfficialAnnouncementUnread({ markAsRead: true });
  const [isAtTop, setIsAtTop] = useState(true);
  useOfficialAssistant(feed.announcements[0]);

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
        ItemSeparatorComponent={Gap}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setIsAtTop(nativeEvent.contentOffset.y <= 0)}
        ListHeaderComponent={
          <View className="pb-2" style={{ paddingTop: top }}>
            <Animated.View
              aria-hidden={!isAtTop}
              accessibilityElementsHidden={!isAtTop}
              importantForAccessibility={isAtTop ? 'auto' : 'no-hide-descendants'}
              style={{
                height: BAR_HEIGHT,
                alignItems: 'center',
                justifyContent: 'center',
                opacity: isAtTop ? 1 : 0,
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
          </View>
        }
        ListEmptyComponent={
          <ListStandIn
            isLoading={feed.isLoading}
            isError={feed.isError}
            onRetry={() => void feed.refetch()}
            empty={
              <EmptyState
                pic={<NoticesPicture />}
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

const Gap = () => <View className="h-4" />;
