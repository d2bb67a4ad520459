import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { storeItemsQuery } from '../storeItems';
import { toBubbleShopItem } from './bubbleShopItem';

interface BubbleShopInput {
  /** The list loads when somebody looks at it. */
  isOpen: boolean;
  isStyleLoading: boolean;
  themeInUse?: BubbleThemeKey;
  /** An item with which the screen was opened. */
  itemId?: string;
}

/** The bubbles on offer, and the one that is chosen among them. */
export function useBubbleShop({ isOpen, isStyleLoading, themeInUse, itemId }: BubbleShopInput) {
  const { data, isLoading, isError, refetch } = useQuery({
    ...storeItemsQuery('CHAT_BUBBLE_STYLE'),
    enabled: isOpen,
  });
  const items = useMemo(() => data?.flatMap((item) => toBubbleShopItem(item) ?? []) ?? [], [data]);
  const [pressed, setPressed] = useState<BubbleThemeKey>();
  const [givenId, setGivenId] = useState(itemId);

  const given = items.find(({ id }) => id === givenId)?.themeKey;
  const start = isStyleLoading ? undefined : (themeInUse ?? items[0]?.themeKey);
  const selectedTheme = pressed ?? given ?? start;
  return {
    items,
    isLoading,
    isError,
    refetch: () => void refetch(),
    selectedTheme,
    /** Several items may have one theme: the first counts. */
    selectedItem: items.find(({ themeKey }) => themeKey === selectedTheme),
    select: setPressed,
    /** Back to what the chat has, or to the first bubble. */
    startAgain: () => {
      setPressed(undefined);
      setGivenId(undefined);
    },
  };
}

export type BubbleShop = ReturnType<typeof useBubbleShop>;
