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
import { getCategoryAnalyticsInfo } from './useStickerCategory';

/** The screen on which users add categories of stickers to their collection. */
export function StickerManager() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { remoteStickerData, customStickers, refetchStickers, ...stickers } = useRemoteStickers();
  const isLoading = stickers.remoteStickerLoading || stickers.customStickersLoading;
  const hasFailed = !!(stickers.remoteStickerError ?? stickers.customStickersError);
  // Wait for the user's collection before showing the categories. Otherwise, each of their buttons
  // would say "Add", even for categories that the user already has. A loaded collection is never
  // empty, because the catalogue adds a category for the user's own stickers.
  const isCollectionLoaded = customStickers.length > 0;
  const { show, dismiss, visible } = useModal(ModalIds.stickersModal);
  // The state of the modal is global, so the modal would stay open on other screens. Close it when
  // the user leaves this screen.
  useEffect(() => () => dismiss(), [dismiss]);
  /** The category in the modal. Kept after closing, so that the modal can fade out. */
  const [openedCategory, setOpenedCategory] = useState<StickerCategory>();
  useEffect(() => sensorTrack.pageView(), []);

  const open = (category: StickerCategory) => {
    sensorTrack.click('content_click', { content_info: getCategoryAnalyticsInfo(category) });
    setOpenedCategory(category);
    show();
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('表情包管理')} />
      <FlatList
        className="flex-1"
        data={isCollectionLoaded ? remoteStickerData?.categories : []}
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
            onRetry={() => void refetchStickers()}
          />
        }
      />
      {openedCategory ? (
        <StickersModal visible={visible} category={openedCategory} onClose={() => dismiss()} />
      ) : null}
    </View>
  );
}
