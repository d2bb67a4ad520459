import { Image } from 'expo-image';
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useRouteParams } from '@/core/routes';
import { useAnnouncements, type AnnouncementItem } from '@/roles/official';
import { EmptyState, formatListTimestamp, ListPlaceholder, ThemedText } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { NotFoundIllustration } from '@/ui/illustrations';
import { useTheme } from '@/ui/theme';
import { AnnouncementBackdrop } from './AnnouncementBackdrop';
import { AnnouncementBody } from './AnnouncementBody';
import { AnnouncementImagePager } from './AnnouncementImagePager';
import { AnnouncementNavbar } from './AnnouncementNavbar';

const headerImage = require('../../../assets/images/official-header.png') as number;
const darkHeaderImage = require('../../../assets/images/official-header-dark.png') as number;

/** The distance between the top of the header and the images, in points. */
const IMAGES_TOP_OFFSET = 64;

export function OfficialAnnouncementDetail() {
  const { t } = useTranslation();
  const { id } = useRouteParams<{ id?: string }>();
  const { announcements, isFetching, isError, refetch } = useAnnouncements();
  const item = announcements.find((announcement) => announcement.id === id);

  // Also count visits to announcements that no longer exist.
  useFocusEffect(
    useCallback(() => {
      if (!id) return;
      sensorTrack.setPathname('/chat/official-detail');
      sensorTrack.pageView({ content_info: { id } });
    }, [id]),
  );

  if (item) return <Announcement key={item.id} item={item} />;
  return (
    <View className="flex-1 bg-background">
      <AnnouncementNavbar />
      <ListPlaceholder
        // Also show the loading indicator during a refetch, because a new announcement may be
        // missing from the cached list.
        isLoading={isFetching}
        isError={isError}
        onRetry={() => void refetch()}
        empty={
          <EmptyState
            pic={<NotFoundIllustration />}
            title={t('公告不存在')}
            description={t('这条公告可能已被清理')}
          />
        }
      />
    </View>
  );
}

function Announcement({ item }: { item: AnnouncementItem }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { top } = useHeaderPosition();
  const startOfToday = useStartOfToday();
  const [activeIndex, setActiveIndex] = useState(0);
  const { title, content, imageUrls, createdAt } = item;
  const date = formatListTimestamp(createdAt, t, startOfToday);

  return (
    <View className="flex-1 bg-background">
      <AnnouncementBackdrop activeIndex={activeIndex} urls={imageUrls} />
      <ScrollView contentContainerStyle={{ paddingBottom: bottom + 32 }}>
        <HeaderImage />
        <View style={{ paddingTop: top + IMAGES_TOP_OFFSET }}>
          <AnnouncementImagePager urls={imageUrls} onIndexChange={setActiveIndex} />
        </View>
        <View className="gap-3.5 px-[22px] pt-3">
          {title ? (
            <>
              <ThemedText type="2xl" role="heading" className="font-semibold">
                {title}
              </ThemedText>
              <View className="h-px bg-text/10" />
            </>
          ) : null}
          {content ? <AnnouncementBody content={content} /> : null}
          <ThemedText type="sm" className="text-text/70">
            {date}
          </ThemedText>
        </View>
      </ScrollView>
      <AnnouncementNavbar overlay />
    </View>
  );
}

/** A decorative image behind the top of the page. */
function HeaderImage() {
  const isDark = useTheme().colorScheme === 'dark';
  return (
    <View className="absolute inset-x-0 top-0 overflow-hidden rounded-b-3xl" style={styles.header}>
      <Image
        source={isDark ? darkHeaderImage : headerImage}
        contentFit="cover"
        accessibilityLabel=""
        style={StyleSheet.absoluteFill}
      />
      <View
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: isDark ? 'rgba(0, 0, 0, 0.3)' : 'rgba(255, 255, 255, 0.3)' },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ header: { aspectRatio: 4 / 3 } });
