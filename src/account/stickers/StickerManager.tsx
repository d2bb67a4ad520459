import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { ModalIds, useModal } from '@/core/state';
import { ListPlaceholder, Navbar } from '@/ui/kit';
import { StickerCategoryItem } from './StickerCategoryItem';
import { StickersModal } from './StickersModal';
import { getCategoryAnalyticsInfo } from './useAddOrRemoveStickerCategory';

function useAvailableStickerCategories() {
  const {
    remoteStickerData,
    remoteStickerLoading,
    remoteStickerError,
    customStickers,
    customStickersLoading,
    customStickersError,
    refetchStickers,
  } = useRemoteStickers();
  // After loading, `customStickers` is never empty, because it always contains the category for the
  // user's own stickers.
  const isCollectionLoaded = customStickers.length > 0;
  return {
    // Wait for the user's collection before showing the categories. Otherwise, each of their buttons
    // would say "Add", even for categories that the user already has.
    categories: isCollectionLoaded ? remoteStickerData?.categories : [],
    isLoading: remoteStickerLoading || customStickersLoading,
    hasFailed: !!(remoteStickerError ?? customStickersError),
    reload: refetchStickers,
  };
}

/** Opens and closes the modal that shows the stickers of a category. */
function useStickerCategoryModal() {
  const { show, dismiss, visible } = useModal(ModalIds.stickersModal);
  // Close the modal when the user leaves this screen. Otherwise, the modal would still be open when
  // the user returns, because the list of open modals is global.
  useEffect(() => () => dismiss(), [dismiss]);
  /** The category in the modal. Kept after closing, so that the modal can fade out. */
  const [category, setCategory] = useState<StickerCategory>();
  return {
    category,
    isOpen: visible,
    open(newCategory: StickerCategory) {
      setCategory(newCategory);
      show();
    },
    close: () => dismiss(),
  };
}

/** The screen on which users add categories of stickers to their collection. */
export function StickerManager() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { categories, isLoading, hasFailed, reload } = useAvailableStickerCategories();
  const modal = useStickerCategoryModal();
  useEffect(() => sensorTrack.pageView(), []);

  const open = (category: StickerCategory) => {
    sensorTrack.click('content_click', { content_info: getCategoryAnalyticsInfo(category) });
    modal.open(category);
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
      {modal.category ? (
        <StickersModal visible={modal.isOpen} category={modal.category} onClose={modal.close} />
      ) : null}
    </View>
  );
}
