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

/**
 * Returns the first category with stickers. If all categories are empty, returns the first one,
 * which is the category of the user's custom stickers, with a button to add a sticker.
 */
const findDefaultCategory = (categories: readonly StickerCategory[]): StickerCategory | undefined =>
  categories.find((category) => getVisibleStickers(category).length > 0) ?? categories[0];

const openStickerManager = () => router.push('/more/sticker-manager');

interface StickerPickerProps {
  onSendSticker: (sticker: StickerItem) => void;
  /** Additional padding below the last row, for the bottom safe area. */
  bottomInset?: number;
}

/** The panel in which the user chooses a sticker to send, and adds or deletes custom stickers. */
export function StickerPicker({ onSendSticker, bottomInset = 0 }: StickerPickerProps) {
  const { t } = useTranslation();
  const {
    shouldShowStickerCategories: categories,
    isLoading,
    hasLoadedCustomStickers,
    refetchStickers,
  } = useRemoteStickers();
  const maxHeight = useWindowDimensions().height * MAX_SHARE_OF_WINDOW_HEIGHT;
  const height = Math.min(PICKER_HEIGHT, maxHeight) + bottomInset;
  // `isLoading` stays false once there are stickers. Otherwise, the modal for a new sticker would
  // close and lose its content when the stickers are fetched again.
  if (isLoading) {
    return (
      <View className="items-center justify-center" style={{ height }}>
        <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
      </View>
    );
  }
  return (
    <View className="pt-1.5" style={{ height }}>
      {hasLoadedCustomStickers ? (
        <LoadedStickers
          categories={categories}
          bottomInset={bottomInset}
          onSendSticker={onSendSticker}
        />
      ) : (
        <>
          {/* Without the user's stickers, the only category is the sticker store. */}
          <StickerTabs
            categories={categories}
            selectedId={categories[0]?.id}
            onPress={openStickerManager}
          />
          <ListPlaceholder isError onRetry={() => void refetchStickers()} />
        </>
      )}
    </View>
  );
}

interface LoadedStickersProps extends Required<StickerPickerProps> {
  categories: readonly StickerCategory[];
}

/** The tabs of all categories, and the stickers of the selected category. */
function LoadedStickers({ categories, bottomInset, onSendSticker }: LoadedStickersProps) {
  const { t } = useTranslation();
  const { checkCanUploadMoreCustomStickers } = useRemoteStickers();
  // Choose the default category only once. Otherwise the panel would switch to another category when
  // the user deletes the last sticker in the visible category.
  const [selectedId, setSelectedId] = useState(() => findDefaultCategory(categories)?.id);
  const selected = categories.find(({ id }) => id === selectedId);
  // The user can remove the selected category in the sticker store.
  if (!selected && categories.length > 0) setSelectedId(findDefaultCategory(categories)?.id);
  const newSticker = useStickerCreation();
  const deletion = useStickerDeletion();

  const pressTab = ({ id }: StickerCategory) => {
    if (id === OFFICIAL_STICKERS_CATEGORY_ID) {
      openStickerManager();
      return;
    }
    if (id === CUSTOM_STICKERS_CATEGORY_ID) sensorTrack.click('chat_custom_emoji_click');
    setSelectedId(id);
  };

  const pressAdd = () => {
    sensorTrack.click('add_custom_emoji_click');
    if (checkCanUploadMoreCustomStickers()) newSticker.open();
    else toast.error(t('您的表情包额度已达上限。'));
  };

  return (
    <>
      <StickerTabs categories={categories} selectedId={selectedId} onPress={pressTab} />
      {selected ? (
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
      <ComposerModal isOpen={deletion.isModalOpen} onClose={deletion.modalProps.onClose}>
        <ConfirmModal {...deletion.modalProps} />
      </ComposerModal>
    </>
  );
}
