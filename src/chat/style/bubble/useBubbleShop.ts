import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { createStoreItemsQuery } from '../storeItems';
import { toBubbleShopItem } from './bubbleShopItem';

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

/** Fetches the bubble themes in the shop, and holds the selected one. */
export function useBubbleShop({ isOpen, isStyleLoading, themeInUse, itemId }: BubbleShopInput) {
  const { data, isLoading, isError, refetch } = useQuery({
    ...createStoreItemsQuery('CHAT_BUBBLE_STYLE'),
    enabled: isOpen,
  });
  const items = useMemo(() => data?.flatMap((item) => toBubbleShopItem(item) ?? []) ?? [], [data]);
  const [pressedTheme, setPressedTheme] = useState<BubbleThemeKey>();
  const [initialItemId, setInitialItemId] = useState(itemId);

  const initialItemTheme = items.find(({ id }) => id === initialItemId)?.themeKey;
  const defaultTheme = isStyleLoading ? undefined : (themeInUse ?? items[0]?.themeKey);
  const selectedTheme = pressedTheme ?? initialItemTheme ?? defaultTheme;
  return {
    items,
    isLoading,
    isError,
    refetch: () => void refetch(),
    selectedTheme,
    /** If several shop items have this theme, use the first of them. */
    selectedItem: items.find(({ themeKey }) => themeKey === selectedTheme),
    select: setPressedTheme,
    /** Selects the chat's current theme again, or the first shop item if the chat has no theme. */
    resetSelection: () => {
      setPressedTheme(undefined);
      setInitialItemId(undefined);
    },
  };
}

export type BubbleShop = ReturnType<typeof useBubbleShop>;
