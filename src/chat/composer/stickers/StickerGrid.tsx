import { FlatList, View } from 'react-native';
import {
  CUSTOM_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_SOURCE,
  type StickerCategory,
  type StickerItem,
} from '@/ai/stickers';
import { AddStickerCell, StickerCell } from './StickerCell';
import { StickerListHeader } from './StickerListHeader';

const COLUMNS = 4;
const GAP = 10;

type StickerGridCell =
  { kind: 'addButton' } | { kind: 'sticker'; sticker: StickerItem } | { kind: 'empty' };

/**
 * Returns the stickers of a category. The user's own list also contains an entry for each sticker
 * pack from the store. These entries are left out.
 */
export const getVisibleStickers = ({ stickers }: StickerCategory): StickerItem[] =>
  stickers.filter(({ source }) => source !== OFFICIAL_STICKERS_CATEGORY_SOURCE);

/**
 * Converts the stickers to cells of a grid. Adds empty cells to the last row, so that its stickers
 * are not wider than those in the other rows.
 */
function toGridCells(stickers: readonly StickerItem[], hasAddButton: boolean): StickerGridCell[] {
  const cells: StickerGridCell[] = stickers.map((sticker) => ({ kind: 'sticker', sticker }));
  if (hasAddButton) cells.unshift({ kind: 'addButton' });
  while (cells.length % COLUMNS > 0) cells.push({ kind: 'empty' });
  return cells;
}

interface StickerGridProps {
  category: StickerCategory;
  /** Additional padding below the last row, for the bottom safe area. */
  bottomInset: number;
  onSendSticker: (sticker: StickerItem) => void;
  /** Called when the user presses the button that adds a custom sticker. */
  onAdd: () => void;
  /**
   * Asks the user whether to delete a custom sticker. Called when the user presses and holds it.
   */
  onDelete: (sticker: StickerItem) => void;
}

/** The stickers of a category. The user's custom stickers can be deleted, and more can be added. */
export function StickerGrid({
  category,
  bottomInset,
  onSendSticker,
  onAdd,
  onDelete,
}: StickerGridProps) {
  const isCustom = category.id === CUSTOM_STICKERS_CATEGORY_ID;
  const renderCell = (cell: StickerGridCell) => {
    switch (cell.kind) {
      case 'addButton':
        return <AddStickerCell onPress={onAdd} />;
      case 'sticker':
        return (
          <StickerCell
            sticker={cell.sticker}
            onPress={onSendSticker}
            onLongPress={isCustom ? onDelete : undefined}
          />
        );
      case 'empty':
        return <View className="flex-1" />;
    }
  };
  return (
    <FlatList
      className="mt-2 flex-1"
      data={toGridCells(getVisibleStickers(category), isCustom)}
      numColumns={COLUMNS}
      keyExtractor={(cell, index) => (cell.kind === 'sticker' ? cell.sticker.id : `${index}`)}
      columnWrapperStyle={{ gap: GAP, paddingHorizontal: GAP }}
      contentContainerStyle={{ gap: GAP, paddingBottom: bottomInset + GAP }}
      ListHeaderComponent={<StickerListHeader name={category.name} author={category.author} />}
      ListHeaderComponentStyle={{ marginBottom: -GAP }}
      renderItem={({ item }) => renderCell(item)}
    />
  );
}
