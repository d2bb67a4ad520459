import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import { Navbar, ThemedText } from '@/ui/kit';
import { FavoritesDotBackground } from '../backgrounds/FavoritesDotBackground';
import { FavoriteDetailCard } from './FavoriteDetailCard';
import { useOpenedFavorite } from './openFavorite';

function useTrackPageView(id: string | undefined): void {
  useFocusEffect(
    useCallback(() => {
      if (!id) return;
      sensorTrack.setPathname('/more/favorite-detail');
      sensorTrack.pageView({ content_info: { id } });
    }, [id]),
  );
}

export function FavoriteDetailScreen() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { id } = useRouteParams<{ id: string }>();
  const item = useOpenedFavorite(id);
  useTrackPageView(item?.messageId);
  return (
    <View className="flex-1">
      <FavoritesDotBackground />
      <Navbar transparent title={t('详情')} />
      {item ? (
        <ScrollView
          className="flex-1"
          contentContainerClassName="px-4 pt-6"
          contentContainerStyle={{ paddingBottom: bottom + 24 }}
        >
          <FavoriteDetailCard item={item} />
        </ScrollView>
      ) : (
        <View className="flex-1 items-center justify-center px-6 pb-20">
          <ThemedText className="text-center text-text/70">{t('消息不存在')}</ThemedText>
        </View>
      )}
    </View>
  );
}
