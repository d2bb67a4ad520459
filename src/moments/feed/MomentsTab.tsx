import { FlashList } from '@shopify/flash-list';
import { router } from 'expo-router';
import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowDimensions, View } from 'react-native';
import { runInBackground } from '@/core/diagnostics';
import type { MomentItem } from '@/model';
import { EmptyState } from '@/ui/kit';
import { RESERVED_SCROLL_BAR_SPACE } from '@/ui/kit/reservedScrollBarSpace';
import { NoMomentsIllustration } from '@/ui/illustrations';
import { getMomentCardType, MomentCard } from '../card';
import { deleteMomentWithToast, MomentActionSheets, openCommentField } from '../sheets';
import { restoreLatestMoment, useMoments } from '../store';
import { MomentsHeader } from './MomentsHeader';
import { useFeedScroll } from './useFeedScroll';
import { usePaginate } from './usePaginate';
import { useMarkMomentsAsSeen } from './useMarkMomentsAsSeen';

const PAGE_SIZE = 50;

const getMomentId = ({ id }: MomentItem) => id;
const MomentSeparator = () => <View className="h-3" />;

const openMoment = ({ id }: MomentItem) =>
  router.push({ pathname: '/moments/moment-detail', params: { momentId: id } });

/** The feed: the posts (moments) of the user and the roles, newest first. */
export function MomentsTab() {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const { moments } = useMoments();
  // `moments` is sorted from old to new, and `usePaginate` returns the end of this list. The feed
  // begins with the newest moment, so reverse the order.
  const { data: newestMoments, loadMore } = usePaginate({ data: moments }, PAGE_SIZE);
  const newestFirst = useMemo(() => newestMoments.toReversed(), [newestMoments]);
  const scrollProps = useFeedScroll(newestFirst);
  useMarkMomentsAsSeen(moments);
  // A browser crash may have deleted the user's latest moment and signed the user out. So restore
  // the moment here, after the sign-in, instead of at the start of the app.
  useEffect(() => {
    runInBackground(restoreLatestMoment(), {
      module: 'moments',
      operation: 'restoreLostPost',
    });
  }, []);

  return (
    <View className="flex-1 bg-background">
      <MomentsHeader />
      {moments.length === 0 ? (
        <EmptyState
          pic={<NoMomentsIllustration height={60} />}
          title={t('暂无动态')}
          description={t('还没有任何动态，快来发布第一条吧！')}
        />
      ) : (
        <FlashList
          {...scrollProps}
          data={newestFirst}
          keyExtractor={getMomentId}
          getItemType={getMomentCardType}
          renderItem={({ item }) => (
            <MomentCard moment={item} onPress={openMoment} onCommentPress={openCommentField} />
          )}
          ItemSeparatorComponent={MomentSeparator}
          contentContainerStyle={{ paddingHorizontal: 16, paddingVertical: 12 }}
          drawDistance={height}
          overrideProps={{ style: RESERVED_SCROLL_BAR_SPACE }}
          maintainVisibleContentPosition={{ autoscrollToTopThreshold: 0.2 }}
          keyboardShouldPersistTaps="handled"
          onEndReached={loadMore}
          onEndReachedThreshold={0.5}
        />
      )}
      <MomentActionSheets onDeleteMoment={deleteMomentWithToast} />
    </View>
  );
}
