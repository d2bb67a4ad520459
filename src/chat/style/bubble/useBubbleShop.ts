import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { storeItemsQuery } from '../storeItems';
import { toBubbleShopItem } from './bubbleShopItem';

interface BubbleShopInput {
  /** Whether the shop's tab is visible. The items are fetched only then. */
  isOpen: boolean;
  isStyleLoading: boolean;
  themeInUse?: BubbleThemeKey;
  /**
   * Id of the item that is selected at first. Undefined if the screen was not opened for a
   * particular item.
   */
  itemId?: string;
}

/** Fetches the shop's bubbles, and holds the selected one. */
export function useBubbleShop({ isOpen, isStyleLoading, themeInUse, itemId }: BubbleShopInput) {
  const { data, isLoading, isError, refetch } = useQuery({
    ...storeItemsQuery('CHAT_BUBBLE_STYLE'),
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
    /** If several items have the same theme, this is the first of them. */
    selectedItem: items.find(({ themeKey }) => themeKey === selectedTheme),
    select: setPressedTheme,
    /** Resets the selection to the chat's current theme, or else to the first item. */
    resetSelection: () => {
      setPressedTheme(undefined);
      setInitialItemId(undefined);
    },
  };
}

export type BubbleShop = ReturnType<typeof useBubbleShop>;
