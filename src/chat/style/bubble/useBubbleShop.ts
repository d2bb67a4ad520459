import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { createStoreItemsQuery } from '../storeItems';
import { toBubbleShopItems } from './bubbleShopItem';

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

/** What the user has selected: a theme on this screen, or a shop item before the screen opened. */
type ShopSelection = { theme: BubbleThemeKey } | { itemId: string };

/** Fetches the bubble themes in the shop, and holds the selected one. */
export function useBubbleShop({ isOpen, isStyleLoading, themeInUse, itemId }: BubbleShopInput) {
  const { data, isLoading, isError, refetch } = useQuery({
    ...createStoreItemsQuery('CHAT_BUBBLE_STYLE'),
    enabled: isOpen,
  });
  const items = useMemo(() => toBubbleShopItems(data ?? []), [data]);
  /**
   * What the user has selected. If undefined, or if the selected shop item is not loaded, the theme
   * that the chat uses is selected.
   */
  const [selection, setSelection] = useState<ShopSelection | undefined>(
    itemId ? { itemId } : undefined,
  );

  const getSelectedTheme = (): BubbleThemeKey | undefined => {
    if (selection && 'theme' in selection) return selection.theme;
    const selectedItem = selection && items.find(({ id }) => id === selection.itemId);
    if (selectedItem) return selectedItem.themeKey;
    // While the chat's style is loading, select nothing. Otherwise the selection could change when
    // the style is loaded.
    return isStyleLoading ? undefined : (themeInUse ?? items[0]?.themeKey);
  };
  const selectedTheme = getSelectedTheme();
  return {
    items,
    isLoading,
    isError,
    refetch: () => void refetch(),
    selectedTheme,
    /** If several shop items have this theme, use the first of them. */
    selectedItem: items.find(({ themeKey }) => themeKey === selectedTheme),
    select: (theme: BubbleThemeKey) => setSelection({ theme }),
    /** Selects the chat's current theme again, or the first shop item if the chat has no theme. */
    resetSelection: () => setSelection(undefined),
  };
}

export type BubbleShop = ReturnType<typeof useBubbleShop>;
