import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { createStoreItemsQuery } from '../storeItems';
import type { useChatStyle } from '../useChatStyle';
import { toBubbleShopItems } from './bubbleShopItem';

/**
 * Fetches the bubble themes in the shop, and returns the selected one. Until the user has chosen an
 * item, this is the theme that the chat uses, or the first one in the shop.
 */
export function useBubbleShop(chatStyle: ReturnType<typeof useChatStyle>, chosenItemId?: string) {
  const { data, isLoading, isError, refetch } = useQuery(
    createStoreItemsQuery('CHAT_BUBBLE_STYLE'),
  );
  const items = useMemo(() => toBubbleShopItems(data ?? []), [data]);
  const chosenItem = items.find(({ id }) => id === chosenItemId);
  const defaultTheme = chatStyle.resolvedStyle.bubbleTheme ?? items[0]?.themeKey;
  // While the chosen item or the chat's style is loading, select nothing. Otherwise, the selection
  // could change when the loading ends.
  const isSelectionLoading = chatStyle.isLoading || (isLoading && chosenItemId !== undefined);
  const selectedTheme = chosenItem?.themeKey ?? (isSelectionLoading ? undefined : defaultTheme);
  return {
    items,
    listState: { isLoading, isError, onRetry: () => void refetch() },
    selectedTheme,
    /** Undefined if the shop does not have the selected theme. */
    selectedItem: chosenItem ?? items.find(({ themeKey }) => themeKey === selectedTheme),
  };
}
