import { replaceEqualDeep, skipToken, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { store, useAtomValue } from '@/core/state';
import { getChatDetails, type ChatPersonalization } from '@/store/sync';
import { chatStyleConfigMapAtom, type ChatStyleConfig } from '../message/style/chatStyle';
import { legacyBubbleStyleAtom } from './legacyBubbleStyle';
import { resolveChatStyle, type ResolvedChatStyle } from './resolveChatStyle';
import { createStoreItemsQuery } from './storeItems';

const STALE_TIME_MS = 5 * 60_000;

/**
 * Stores the style for the message rows. Does nothing if the style is unchanged, because storing it
 * would re-render all rows.
 */
function storeStyle(cid: string, style: ChatStyleConfig): void {
  const storedStyle = store.get(chatStyleConfigMapAtom)[cid];
  const isUnchanged = storedStyle && replaceEqualDeep(storedStyle, style) === storedStyle;
  if (isUnchanged) return;
  store.set(chatStyleConfigMapAtom, (styles) => ({ ...styles, [cid]: style }));
}

/** Returns the style that this device has stored most recently. */
function getStoredStyle(cid?: string): ResolvedChatStyle | undefined {
  const storedStyle = cid ? store.get(chatStyleConfigMapAtom)[cid] : undefined;
  if (!storedStyle) return undefined;
  const { defaultBubble: isDefault, ...style } = storedStyle;
  return { ...style, isDefault };
}

/**
 * Whether the style refers to a shop item. If true, the shop items must be fetched to find the
 * item's theme.
 */
const usesShopItem = ({ chatBubbleSource, readStyleItemId }: ChatPersonalization): boolean =>
  chatBubbleSource === 'STORE_ITEM' || Boolean(readStyleItemId);

/**
 * Fetches the style of a conversation, and stores the style for the message rows. Returns the
 * stored style until the response arrives.
 */
export function useChatStyle(cid?: string) {
  const {
    data: details,
    isLoading: areDetailsLoading,
    isPaused,
    refetch,
  } = useQuery({
    queryKey: [queryKeys.chatDetails, cid],
    queryFn: cid ? () => getChatDetails(cid) : skipToken,
    staleTime: STALE_TIME_MS,
    // Keep the cached style forever, so that chats keep their style while the device is offline.
    gcTime: Infinity,
  });
  const { data: items, isLoading: areItemsLoading } = useQuery({
    ...createStoreItemsQuery(),
    enabled: !!cid,
    gcTime: Infinity,
  });
  const legacyStyle = useAtomValue(legacyBubbleStyleAtom);
  const isLoading = areDetailsLoading || areItemsLoading;
  const isKnown = Boolean(details && (items || !usesShopItem(details)));
  const resolvedStyle = useMemo(() => {
    const storedStyle = isKnown ? undefined : getStoredStyle(cid);
    return storedStyle ?? resolveChatStyle(details, items, legacyStyle);
  }, [cid, isKnown, details, items, legacyStyle]);

  useEffect(() => {
    if (!cid || isLoading) return;
    const { isDefault, ...style } = resolvedStyle;
    storeStyle(cid, { ...style, defaultBubble: isDefault });
  }, [cid, isLoading, resolvedStyle]);

  return {
    resolvedStyle,
    /**
     * Whether `resolvedStyle` comes from the server. If false, `resolvedStyle` is the stored style
     * or the default style.
     */
    isKnown,
    isLoading,
    details,
    isOffline: isPaused,
    readAgain: () => void refetch(),
  };
}
