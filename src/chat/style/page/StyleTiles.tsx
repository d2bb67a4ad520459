import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText, useColumnWidth } from '@/ui/kit';
import { ChatGround } from './ChatGround';

const COLUMNS = 3;
const MARGIN = 16;
/** Samples are drawn for tiles of this width, and scaled as a whole for others. */
const DRAWN_WIDTH = 116;
const BORDER = 2;

const useTileWidth = (gap: number) =>
  (useColumnWidth() - 2 * MARGIN - (COLUMNS - 1) * gap) / COLUMNS;

interface StyleTilesProps {
  label: string;
  gap: number;
  rowGap: number;
  children: ReactNode;
}

/** Three tiles to a row, of which one is chosen. */
export const StyleTiles = ({ label, gap, rowGap, children }: StyleTilesProps) => (
  <View
    role="radiogroup"
    aria-label={label}
    className="flex-row flex-wrap px-4"
    style={{ columnGap: gap, rowGap }}
  >
    {children}
  </View>
);

interface StyleTileProps {
  name: string;
  isChosen: boolean;
  onPress: () => void;
  /** The space between two tiles. */
  gap: number;
  /** Stands below the name. */
  badge?: string;
  /** A sample of the style. */
  children: ReactNode;
}

export function StyleTile({ name, isChosen, onPress, gap, badge, children }: StyleTileProps) {
  const width = useTileWidth(gap);
  const size = DRAWN_WIDTH - 2 * BORDER;
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isChosen}
      aria-label={badge ? `${name}, ${badge}` : name}
      onPress={onPress}
      className="items-center rounded-[20px] active:opacity-80"
      // A hair less, so that rounding never sends the third tile to the next row.
      style={{ width: width - 0.01 }}
    >
      <ChatGround
        aria-hidden
        pointerEvents="none"
        className={cn(
          'aspect-square w-full rounded-[20px] border-2',
          isChosen ? 'border-[#FF9CBE]' : 'border-transparent',
        )}
      >
        <View
          style={{
            width: size,
            height: size,
            transform: [{ scale: (width - 2 * BORDER) / size }],
            transformOrigin: 'top left',
          }}
        >
          {children}
        </View>
      </ChatGround>
      <ThemedText type="sm" numberOfLines={2} className="mt-1.5 text-center">
        {name}
      </ThemedText>
      {badge ? (
        <View className="mt-1 rounded-full bg-[#FF9CBE] px-2 py-0.5">
          <ThemedText type="xs" color="#ffffff" className="font-semibold">
            {badge}
          </ThemedText>
        </View>
      ) : null}
    </Pressable>
  );
}
