import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { ListPlaceholder, Navbar } from '@/ui/kit';
import { StickerCategoryItem } from './StickerCategoryItem';
import { StickersModal } from './StickersModal';
import { getCategoryAnalyticsInfo } from './useAddOrRemoveStickerCategory';

function useAvailableStickerCategories() {
  const {
    remoteStickerData,
    remoteStickerLoading,
    remoteStickerError,
    hasLoadedCustomStickers,
    customStickersLoading,
    customStickersError,
    refetchStickers,
  } = useRemoteStickers();
  return {
    // Wait for the user's collection before showing the categories. Otherwise, each of their buttons
    // would say "Add", even for categories that the user already has.
    categories: hasLoadedCustomStickers ? remoteStickerData?.categories : [],
    isLoading: remoteStickerLoading || customStickersLoading,
    hasFailed: !!(remoteStickerError ?? customStickersError),
    reload: refetchStickers,
  };
}

/** The screen on which users add categories of stickers to their collection. */
export function StickerManager() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { categories, isLoading, hasFailed, reload } = useAvailableStickerCategories();
  const [isModalOpen, setIsModalOpen] = useState(false);
  /** The category in the modal. Kept after closing, so that the modal can fade out. */
  const [modalCategory, setModalCategory] = useState<StickerCategory>();
  useEffect(() => {
    sensorTrack.pageView();
  }, []);

  const open = (category: StickerCategory) => {
    sensorTrack.click('content_click', { content_info: getCategoryAnalyticsInfo(category) });
    setModalCategory(category);
    setIsModalOpen(true);
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('表情包管理')} />
      <FlatList
        className="flex-1"
        data={categories}
        keyExtractor={({ id }) => id}
        contentContainerClassName="grow gap-3 px-4 pt-2"
        contentContainerStyle={{ paddingBottom: bottom + 20 }}
        renderItem={({ item }) => (
          <StickerCategoryItem category={item} onPress={() => open(item)} />
        )}
        ListEmptyComponent={
          <ListPlaceholder
            isLoading={isLoading}
            isError={hasFailed}
            onRetry={() => void reload()}
          />
        }
      />
      {modalCategory ? (
        <StickersModal
          visible={isModalOpen}
          category={modalCategory}
          onClose={() => setIsModalOpen(false)}
        />
      ) : null}
    </View>
  );
}
