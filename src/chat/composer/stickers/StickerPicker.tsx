import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, useWindowDimensions, View } from 'react-native';
import {
  CUSTOM_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_SOURCE,
  useRemoteStickers,
  type StickerCategory,
  type StickerItem,
} from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { ConfirmModal, ListPlaceholder, ThemedActivityIndicator } from '@/ui/kit';
import { ComposerModal } from '../ComposerModal';
import { CustomStickerModal } from './CustomStickerModal';
import { AddStickerCell, StickerCell } from './StickerCell';
import { StickerListHeader } from './StickerListHeader';
import { StickerTabs } from './StickerTabs';
import { useNewSticker } from './useNewSticker';
import { useStickerDeletion } from './useStickerDeletion';

const PICKER_HEIGHT = 350;
/**
 * The maximum height of the panel as a share of the window's height. Keeps the chat visible if the
 * window's height is small, such as on a phone in landscape.
 */
const MAX_WINDOW_RATIO = 0.5;
const COLUMNS = 4;
const GAP = 10;

type StickerGridCell =
  { kind: 'addButton' } | { kind: 'sticker'; sticker: StickerItem } | { kind: 'empty' };

const getVisibleStickers = ({ stickers }: StickerCategory): StickerItem[] =>
  stickers.filter(({ source }) => source !== OFFICIAL_STICKERS_CATEGORY_SOURCE);

/**
 * Converts the stickers to cells of a grid. Adds empty cells to the last row, because the cells of
 * a row share its width.
 */
function toGridCells(stickers: readonly StickerItem[], hasAddButton: boolean): StickerGridCell[] {
  const cells: StickerGridCell[] = stickers.map((sticker) => ({ kind: 'sticker', sticker }));
  if (hasAddButton) cells.unshift({ kind: 'addButton' });
  while (cells.length % COLUMNS > 0) cells.push({ kind: 'empty' });
  return cells;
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
  const [selectedId, setSelectedId] = useState<string>();
  const newSticker = useNewSticker();
  const deletion = useStickerDeletion();

  // If the selected category does not exist any more, select the first one. The user may have
  // removed the category in the sticker store.
  const selected =
    categories.find(({ id }) => id === selectedId) ??
    categories.find((category) => getVisibleStickers(category).length > 0) ??
    categories[0];
  // If the custom stickers could not be loaded, only the tab of the sticker store is left, and the
  // panel shows the error there.
  const hasFailed = !!customStickersError && selected?.id === OFFICIAL_STICKERS_CATEGORY_ID;
  // Store the category that is selected by default. Otherwise the panel would switch to another
  // category when the user deletes the last sticker of this one.
  if (!isLoading && !hasFailed && selected && selected.id !== selectedId) {
    setSelectedId(selected.id);
  }
  const isCustom = selected?.id === CUSTOM_STICKERS_CATEGORY_ID;

  const pressTab = ({ id }: StickerCategory) => {
    if (id === OFFICIAL_STICKERS_CATEGORY_ID) {
      router.push('/more/sticker-manager');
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

  const renderCell = (cell: StickerGridCell) => {
    switch (cell.kind) {
      case 'addButton':
        return <AddStickerCell onPress={pressAdd} />;
      case 'sticker':
        return (
          <StickerCell
            sticker={cell.sticker}
            onPress={onSendSticker}
            onLongPress={isCustom ? deletion.askToDelete : undefined}
          />
        );
      case 'empty':
        return <View className="flex-1" />;
    }
  };

  const maxHeight = useWindowDimensions().height * MAX_WINDOW_RATIO;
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
        <FlatList
          key={selected.id}
          className="mt-2 flex-1"
          data={toGridCells(getVisibleStickers(selected), isCustom)}
          numColumns={COLUMNS}
          keyExtractor={(cell, index) => (cell.kind === 'sticker' ? cell.sticker.id : `${index}`)}
          columnWrapperStyle={{ gap: GAP, paddingHorizontal: GAP }}
          contentContainerStyle={{ gap: GAP, paddingBottom: bottomInset + GAP }}
          ListHeaderComponent={<StickerListHeader name={selected.name} author={selected.author} />}
          ListHeaderComponentStyle={{ marginBottom: -GAP }}
          renderItem={({ item }) => renderCell(item)}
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
