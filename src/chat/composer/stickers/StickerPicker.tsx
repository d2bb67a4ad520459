import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowDimensions, View } from 'react-native';
import {
  CUSTOM_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_ID,
  useRemoteStickers,
  type StickerCategory,
  type StickerItem,
} from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { ConfirmModal, ListPlaceholder, ThemedActivityIndicator } from '@/ui/kit';
import { ComposerModal } from '../ComposerModal';
import { CustomStickerModal } from './CustomStickerModal';
import { getVisibleStickers, StickerGrid } from './StickerGrid';
import { StickerTabs } from './StickerTabs';
import { useStickerCreation } from './useStickerCreation';
import { useStickerDeletion } from './useStickerDeletion';

const PICKER_HEIGHT = 350;
/**
 * The maximum height of the panel as a share of the window's height. Keeps the chat visible if the
 * window's height is small, such as on a phone in landscape.
 */
const MAX_SHARE_OF_WINDOW_HEIGHT = 0.5;

/** Returns the first category with stickers. If all categories are empty, returns the first one. */
const getDefaultCategory = (categories: readonly StickerCategory[]): StickerCategory | undefined =>
  categories.find((category) => getVisibleStickers(category).length > 0) ?? categories[0];

/**
 * Holds the selected category. `hasFailed` is true if the panel shows an error instead of stickers.
 */
function useSelectedCategory(
  categories: readonly StickerCategory[],
  { isLoading, customStickersError }: { isLoading: boolean; customStickersError: unknown },
) {
  const [selectedId, setSelectedId] = useState<string>();
  // The selected category may not exist any more, since the user can remove categories in the
  // sticker store.
  const selected = categories.find(({ id }) => id === selectedId) ?? getDefaultCategory(categories);
  // If the custom stickers could not be loaded, only the tab of the sticker store remains. Show the
  // error in this tab.
  const hasFailed = !!customStickersError && selected?.id === OFFICIAL_STICKERS_CATEGORY_ID;
  // Store the default category as the selected one. Otherwise the panel would switch to another
  // category when the user deletes the last sticker in the visible category.
  const isReady = !isLoading && !hasFailed;
  if (isReady && selected && selected.id !== selectedId) setSelectedId(selected.id);
  return { selected, hasFailed, select: setSelectedId };
}

interface StickerPickerProps {
  onSendSticker: (sticker: StickerItem) => void;
  /** The padding below the last row. */
  bottomInset?: number;
}

/** The panel in which the user chooses a sticker to send, and adds or deletes custom stickers. */
export function StickerPicker({ onSendSticker, bottomInset = 0 }: StickerPickerProps) {
  const { t } = useTranslation();
  const {
    shouldShowStickerCategories: categories,
    isLoading,
    customStickersError,
    refetchStickers,
    checkCanUploadMoreCustomStickers,
  } = useRemoteStickers();
  const { selected, hasFailed, select } = useSelectedCategory(categories, {
    isLoading,
    customStickersError,
  });
  const newSticker = useStickerCreation();
  const deletion = useStickerDeletion();

  const pressTab = ({ id }: StickerCategory) => {
    if (id === OFFICIAL_STICKERS_CATEGORY_ID) {
      router.push('/more/sticker-manager');
      return;
    }
    if (id === CUSTOM_STICKERS_CATEGORY_ID) sensorTrack.click('chat_custom_emoji_click');
    select(id);
  };

  const pressAdd = () => {
    sensorTrack.click('add_custom_emoji_click');
    if (checkCanUploadMoreCustomStickers()) newSticker.open();
    else toast.error(t('您的表情包额度已达上限。'));
  };

  const maxHeight = useWindowDimensions().height * MAX_SHARE_OF_WINDOW_HEIGHT;
  const height = Math.min(PICKER_HEIGHT, maxHeight) + bottomInset;
  if (isLoading) {
    return (
      <View className="items-center justify-center" style={{ height }}>
        <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
      </View>
    );
  }
  return (
    <View className="pt-1.5" style={{ height }}>
      <StickerTabs categories={categories} selectedId={selected?.id} onPress={pressTab} />
      {hasFailed ? <ListPlaceholder isError onRetry={() => void refetchStickers()} /> : null}
      {selected && !hasFailed ? (
        <StickerGrid
          // Mount a new grid for each category, so that it begins at the top.
          key={selected.id}
          category={selected}
          bottomInset={bottomInset}
          onSendSticker={onSendSticker}
          onAdd={pressAdd}
          onDelete={deletion.askToDelete}
        />
      ) : null}
      <CustomStickerModal {...newSticker.modalProps} />
      <ComposerModal
        isOpen={Boolean(deletion.modalProps.modalType)}
        onClose={deletion.modalProps.onClose}
      >
        <ConfirmModal {...deletion.modalProps} />
      </ComposerModal>
    </View>
  );
}
