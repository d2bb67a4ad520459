import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { createShopItemsQuery } from '../storeItems';
import { toBubbleShopItems, type BubbleShopItem } from './bubbleShopItem';

interface BubbleShopInput {
  /** Whether the shop tab is open. The shop items are fetched only while it is open. */
  isOpen: boolean;
  isStyleLoading: boolean;
  themeInUse?: BubbleThemeKey;
  /**
   * Id of the shop item that is selected when the screen opens. Undefined if the screen was opened
   * without an item.
   */
  itemId?: string;
}

type ShopSelection =
  /** The user has pressed a theme on this screen. */
  | { kind: 'theme'; theme: BubbleThemeKey }
  /** The user has opened this screen with a link to a shop item. */
  | { kind: 'item'; itemId: string }
  | { kind: 'none' };

interface SelectedBubbleThemeOptions extends Pick<
  BubbleShopInput,
  'isStyleLoading' | 'themeInUse'
> {
  selection: ShopSelection;
  items: readonly BubbleShopItem[];
}

/** Returns the selected theme. Returns undefined if it is not known yet. */
function findSelectedBubbleTheme({
  selection,
  items,
  isStyleLoading,
  themeInUse,
}: SelectedBubbleThemeOptions): BubbleThemeKey | undefined {
  if (selection.kind === 'theme') return selection.theme;
  if (selection.kind === 'item') {
    const item = items.find(({ id }) => id === selection.itemId);
    if (item) return item.themeKey;
  }
  // While the chat's style is loading, select nothing. Otherwise the selection could change when the
  // style is loaded.
  if (isStyleLoading) return undefined;
  return themeInUse ?? items[0]?.themeKey;
}

const NO_SELECTION: ShopSelection = { kind: 'none' };

/** Fetches the bubble themes in the shop, and holds the selected one. */
export function useBubbleShop({ isOpen, isStyleLoading, themeInUse, itemId }: BubbleShopInput) {
  const { data, isLoading, isError, refetch } = useQuery({
    ...createShopItemsQuery('CHAT_BUBBLE_STYLE'),
    enabled: isOpen,
  });
  const items = useMemo(() => toBubbleShopItems(data ?? []), [data]);
  const [selection, setSelection] = useState<ShopSelection>(
    itemId ? { kind: 'item', itemId } : NO_SELECTION,
  );
  const selectedTheme = findSelectedBubbleTheme({ selection, items, isStyleLoading, themeInUse });
  return {
    items,
    isLoading,
    isError,
    refetch: () => void refetch(),
    selectedTheme,
    /** The first shop item with the selected theme. */
    selectedItem: items.find(({ themeKey }) => themeKey === selectedTheme),
    select: (theme: BubbleThemeKey) => setSelection({ kind: 'theme', theme }),
    /** Selects the chat's current theme again, or the first shop item if the chat has no theme. */
    resetSelection: () => setSelection(NO_SELECTION),
  };
}

export type BubbleShop = ReturnType<typeof useBubbleShop>;
