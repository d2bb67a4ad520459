import { router } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { EmptyState, Navbar } from '@/ui/kit';
import { NoNotificationsIllustration } from '@/ui/illustrations';
import { markInteractionAsSeen, useMomentsNotifications } from '../notifications';
import { NotificationCard } from './NotificationCard';

const openMoment = (momentId: string): void =>
  router.push({ pathname: '/moments/moment-detail', params: { momentId } });

/**
 * Lists the likes, comments and replies that the user has received. They disappear from the list
 * when their moment is deleted.
 */
export function MomentNotificationsScreen() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { notifications } = useMomentsNotifications();
  useEffect(() => {
    sensorTrack.pageView();
    // Notifications that arrive while the screen is open stay unread until the next visit, because
    // the user may not notice them.
    markInteractionAsSeen();
  }, []);

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('通知')} />
      <FlatList
        className="flex-1"
        data={notifications}
        keyExtractor={({ id }) => id}
        contentContainerClassName="grow gap-2 px-4 pt-2"
        contentContainerStyle={{ paddingBottom: bottom + 20 }}
        renderItem={({ item }) => (
          <NotificationCard notification={item} onPress={() => openMoment(item.momentId)} />
        )}
        ListEmptyComponent={
          <EmptyState
            pic={<NoNotificationsIllustration height={96} />}
            title={t('暂无新消息')}
            description={t('当有人点赞或评论你的动态时\n会显示在这里')}
          />
        }
      />
    </View>
  );
}
