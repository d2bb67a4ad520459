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
 * Reads the style of a conversation from the device. In the stored format, the field `isDefault` is
 * called `defaultBubble`.
 */
function readStoredStyle(cid: string): ResolvedChatStyle | undefined {
  const storedStyle = store.get(chatStyleConfigMapAtom)[cid];
  if (!storedStyle) return undefined;
  const { defaultBubble: isDefault, ...style } = storedStyle;
  return { ...style, isDefault };
}

/**
 * Stores the style in `chatStyleConfigMapAtom`, from which the message rows read it. Does nothing
 * if the style is unchanged, because storing it would re-render all rows.
 */
function storeStyle(cid: string, { isDefault, ...style }: ResolvedChatStyle): void {
  const newStyle: ChatStyleConfig = { ...style, defaultBubble: isDefault };
  const storedStyle = store.get(chatStyleConfigMapAtom)[cid];
  const isUnchanged = storedStyle && replaceEqualDeep(storedStyle, newStyle) === storedStyle;
  if (isUnchanged) return;
  store.set(chatStyleConfigMapAtom, (styles) => ({ ...styles, [cid]: newStyle }));
}

/**
 * Whether the style refers to a shop item. If true, the shop items must be fetched to find the
 * item's theme.
 */
const usesShopItem = ({ chatBubbleSource, readStyleItemId }: ChatPersonalization): boolean =>
  chatBubbleSource === 'STORE_ITEM' || Boolean(readStyleItemId);

/**
 * Fetches the style of a conversation. Returns the stored style until the response arrives, and if
 * the request fails.
 */
function useFetchedStyle(cid?: string) {
  const {
    data: details,
    isLoading: areDetailsLoading,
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
  /** Whether the server's data is complete enough to find the style. */
  const isKnown = Boolean(details && (items || !usesShopItem(details)));
  const resolvedStyle = useMemo(() => {
    // Read the stored style without subscribing to it. A subscription is not needed, because only
    // `useChatStyle` changes the stored style.
    const storedStyle = isKnown || !cid ? undefined : readStoredStyle(cid);
    return storedStyle ?? resolveChatStyle(details, items, legacyStyle);
  }, [cid, isKnown, details, items, legacyStyle]);
  return {
    resolvedStyle,
    isKnown,
    isLoading: areDetailsLoading || areItemsLoading,
    details,
    readAgain: () => void refetch(),
  };
}

/**
 * Fetches the style of a conversation, and stores a copy for the message rows. To only read this
 * copy, use `useChatStyleConfig`.
 */
export function useChatStyle(cid?: string) {
  const style = useFetchedStyle(cid);
  const { isLoading, resolvedStyle } = style;
  useEffect(() => {
    // Store the style even after a failed request, because it can contain known parts, such as
    // custom colours. If the device has an older stored style, `resolvedStyle` is that style, so it
    // is not lost.
    if (cid && !isLoading) storeStyle(cid, resolvedStyle);
  }, [cid, isLoading, resolvedStyle]);
  return style;
}
