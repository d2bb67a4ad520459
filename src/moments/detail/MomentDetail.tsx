import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRouteParams } from '@/core/routes';
import { momentsAtom, useAtomValue } from '@/core/state';
import type { MomentItem } from '@/model';
import { EmptyState, goBackOrToTabs, Navbar } from '@/ui/kit';
import { NotFoundIllustration } from '@/ui/illustrations';
import {
  deleteMomentWithToast,
  MomentActionSheets,
  openCommentField,
  openCommentOptions,
  openMomentOptions,
} from '../sheets';
import { MomentDetailCard } from './MomentDetailCard';

/** The screen for a single post in the feed, with its comments. */
export function MomentDetail() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { momentId, fromPersonalFeed } = useRouteParams<{
    momentId: string;
    fromPersonalFeed: string;
  }>();
  /**
   * The moment that the user has just deleted. Keeps the moment visible while the screen closes.
   */
  const [deletedMoment, setDeletedMoment] = useState<MomentItem>();
  const moment = useAtomValue(momentsAtom).find(({ id }) => id === momentId) ?? deletedMoment;

  function deleteMomentAndClose(momentToDelete: MomentItem): void {
    setDeletedMoment(momentToDelete);
    deleteMomentWithToast(momentToDelete);
    goBackOrToTabs();
  }

  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('帖子')} />
      {moment ? (
        <ScrollView
          className="flex-1"
          contentContainerClassName="px-4 pt-2"
          contentContainerStyle={{ paddingBottom: bottom + 24 }}
        >
          <MomentDetailCard
            moment={moment}
            onCommentPress={openCommentField}
            onCommentLongPress={openCommentOptions}
            onShowMomentOptions={openMomentOptions}
            disableProfileNavigation={fromPersonalFeed === '1'}
          />
        </ScrollView>
      ) : (
        <EmptyState
          pic={<NotFoundIllustration />}
          title={t('动态不存在或已被删除')}
          hideDescription
        />
      )}
      <MomentActionSheets onDeleteMoment={deleteMomentAndClose} />
    </View>
  );
}
