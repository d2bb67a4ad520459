import { useState, type ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';
import { ChatBackgroundView } from './ChatBackgroundView';

const COLUMNS = 3;
/** The pink of selected tiles and badges, which is the same in light and dark mode. */
const ACCENT_CLASSES = { border: 'border-[#FF9CBE]', background: 'bg-[#FF9CBE]' };
/**
 * The tile width for which the samples are designed. In tiles with another width, the samples are
 * scaled.
 */
const SAMPLE_TILE_WIDTH = 116;
const BORDER_WIDTH = 2;
/** The width and height of the area for a sample, inside the border of its tile. */
const SAMPLE_SIZE = SAMPLE_TILE_WIDTH - 2 * BORDER_WIDTH;

interface StyleTilesProps<Item> {
  label: string;
  gap: number;
  rowGap: number;
  items: readonly Item[];
  renderTile: (item: Item) => ReactNode;
}

/** A grid of radio buttons. Each row has three tiles of equal width. */
export function StyleTiles<Item>({ label, gap, rowGap, items, renderTile }: StyleTilesProps<Item>) {
  const rowCount = Math.ceil(items.length / COLUMNS);
  // The last row gets empty cells, so that its tiles are as wide as those of the other rows.
  const rows = Array.from({ length: rowCount }, (_, row) =>
    Array.from({ length: COLUMNS }, (_cell, column) => items[row * COLUMNS + column]),
  );
  return (
    <View role="radiogroup" aria-label={label} className="px-4" style={{ gap: rowGap }}>
      {rows.map((row, index) => (
        <View key={index} className="flex-row" style={{ gap }}>
          {row.map((item, column) => (
            <View key={column} className="min-w-0 flex-1">
              {item === undefined ? null : renderTile(item)}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

interface StyleTileProps {
  name: string;
  isChosen: boolean;
  onPress: () => void;
  badge?: string;
  /** A sample of the style. It must fit into an area of 112 by 112 points. */
  children: ReactNode;
}

/** A radio button with a sample of a style, and the name of the style below it. */
export function StyleTile({ name, isChosen, onPress, badge, children }: StyleTileProps) {
  const [width, setWidth] = useState(SAMPLE_TILE_WIDTH);
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isChosen}
      aria-label={badge ? `${name}, ${badge}` : name}
      onPress={onPress}
      className="items-center rounded-[20px] active:opacity-80"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      <View aria-hidden pointerEvents="none" className="w-full">
        <ChatBackgroundView
          className={cn(
            'aspect-square w-full rounded-[20px] border-2',
            isChosen ? ACCENT_CLASSES.border : 'border-transparent',
          )}
        >
          <View
            style={{
              width: SAMPLE_SIZE,
              height: SAMPLE_SIZE,
              transform: [{ scale: (width - 2 * BORDER_WIDTH) / SAMPLE_SIZE }],
              transformOrigin: 'top left',
            }}
          >
            {children}
          </View>
        </ChatBackgroundView>
      </View>
      <ThemedText type="sm" numberOfLines={2} className="mt-1.5 text-center">
        {name}
      </ThemedText>
      {badge ? (
        <View className={cn('mt-1 rounded-full px-2 py-0.5', ACCENT_CLASSES.background)}>
          <ThemedText type="xs" color="#ffffff" className="text-center font-semibold">
            {badge}
          </ThemedText>
        </View>
      ) : null}
    </Pressable>
  );
}
