import { FlashList } from '@shopify/flash-list';
import { router } from 'expo-router';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import { momentsAtom, useAtomValue } from '@/core/state';
import type { MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { Button, EmptyState, goBackOrToTabs } from '@/ui/kit';
import { BackIcon } from '@/ui/kit/glyphs/BackIcon';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { NoMomentsIllustration } from '@/ui/illustrations';
import { getMomentCardType, MomentCard } from '../card';
import {
  deleteMomentWithToast,
  MomentActionSheets,
  openCommentField,
  openMomentOptions,
} from '../sheets';
import { FeedHeader } from './FeedHeader';
import { useFeedOwner } from './useFeedOwner';

const openMoment = ({ id }: MomentItem): void =>
  router.push({
    pathname: '/moments/moment-detail',
    params: { momentId: id, fromPersonalFeed: '1' },
  });

function BackButton() {
  const { t } = useTranslation();
  const { top } = useHeaderPosition();
  return (
    <Button
      accessibilityLabel={t('返回')}
      className="absolute left-4 z-10 h-11 w-11 rounded-full bg-black/45"
      style={{ top }}
      onPress={goBackOrToTabs}
    >
      <BackIcon size={24} color="#ffffff" />
    </Button>
  );
}

/** The feed with all moments of a single user or role. */
export function PersonalFeed() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const { userId = '' } = useRouteParams<{ userId: string }>();
  const owner = useFeedOwner(userId);
  const allMoments = useAtomValue(momentsAtom);
  // The atom contains the moments from old to new, but the feed begins with the newest.
  const moments = useMemo(
    () => allMoments.filter((moment) => moment.userId === userId).reverse(),
    [allMoments, userId],
  );
  const confirmDeletion = (moment: MomentItem) =>
    showAlert(t('删除动态'), t('确定要删除这条动态吗？'), [
      { text: t('取消'), style: 'cancel' },
      { text: t('删除'), style: 'destructive', onPress: () => deleteMomentWithToast(moment) },
    ]);

  return (
    <View className="flex-1 bg-background">
      <BackButton />
      <FlashList
        data={moments}
        keyExtractor={({ id }) => id}
        getItemType={getMomentCardType}
        drawDistance={height}
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
        showsVerticalScrollIndicator={false}
        ListHeaderComponent={<FeedHeader owner={owner} count={moments.length} />}
        ListEmptyComponent={
          <EmptyState
            pic={<NoMomentsIllustration />}
            title={t('暂无动态')}
            description={t('TA还没有发布任何动态')}
          />
        }
        renderItem={({ item }) => (
          <View className="px-4 pb-3">
            <MomentCard
              moment={item}
              onPress={openMoment}
              onCommentPress={openCommentField}
              onShowMomentOptions={openMomentOptions}
            />
          </View>
        )}
      />
      <MomentActionSheets onDeleteMoment={confirmDeletion} />
    </View>
  );
}
