import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { createStoreItemsQuery } from '../storeItems';
import { toBubbleShopItems } from './bubbleShopItem';

interface BubbleShopInput {
  /** Whether the shop tab is open. The shop items are fetched only while it is open. */
  isOpen: boolean;
  isStyleLoading: boolean;
  /** The theme that the chat uses. Undefined if the chat has no theme. */
  themeInUse?: BubbleThemeKey;
  /** Id of the shop item that is selected when the screen opens. */
  initialItemId?: string;
}

/**
 * Fetches the bubble themes in the shop, and holds the selected one. Until an item is selected, this
 * is the theme that the chat uses, or the first one in the shop.
 */
export function useBubbleShop({
  isOpen,
  isStyleLoading,
  themeInUse,
  initialItemId,
}: BubbleShopInput) {
  const { data, isLoading, isError, refetch } = useQuery({
    ...createStoreItemsQuery('CHAT_BUBBLE_STYLE'),
    enabled: isOpen,
  });
  const items = useMemo(() => toBubbleShopItems(data ?? []), [data]);
  const [chosenId, setChosenId] = useState(initialItemId);
  const chosenItem = items.find(({ id }) => id === chosenId);
  // While the chosen item or the chat's style is loading, select nothing. Otherwise, the selection
  // could change when the loading ends.
  const isChosenItemLoading = isLoading && chosenId !== undefined;
  const isInitialThemeKnown = !isStyleLoading && !isChosenItemLoading;
  const initialTheme = isInitialThemeKnown ? (themeInUse ?? items[0]?.themeKey) : undefined;
  return {
    items,
    isLoading,
    isError,
    refetch: () => void refetch(),
    /** Undefined while it is not known yet. */
    selectedTheme: chosenItem?.themeKey ?? initialTheme,
    /** The item with the selected theme. Undefined if the shop does not have the theme. */
    selectedItem: chosenItem ?? items.find(({ themeKey }) => themeKey === initialTheme),
    select: (id: string) => setChosenId(id),
    /** Selects the chat's current theme again, or the first shop item if the chat has no theme. */
    resetSelection: () => setChosenId(undefined),
  };
}

export type BubbleShop = ReturnType<typeof useBubbleShop>;
