import { replaceEqualDeep, skipToken, useQuery } from '@tanstack/react-query';
import { useLayoutEffect } from 'react';
import { queryKeys } from '@/core/query';
import { atomStore, useAtomValue } from '@/core/state';
import { getChatDetails, type ChatPersonalization } from '@/store/sync';
import {
  chatStyleConfigMapAtom,
  DEFAULT_CHAT_STYLE,
  type ChatStyleConfig,
} from '../message/style/chatStyle';
import { legacyBubbleStyleAtom } from './legacyBubbleStyle';
import { resolveChatStyle } from './resolveChatStyle';
import { createStoreItemsQuery } from './storeItems';

const STALE_TIME_MS = 5 * 60_000;

export interface ResolvedChatStyle extends Omit<ChatStyleConfig, 'defaultBubble'> {
  /** Whether the user has chosen neither a bubble style nor a read-receipt style. */
  isDefault: boolean;
}

/**
 * Returns the style of a conversation as the message rows show it, and keeps it up to date. Also
 * returns the state of the request for the style.
 */
export function useChatStyle(cid = '') {
  const request = useSyncChatStyle(cid);
  const storedStyle = useAtomValue(chatStyleConfigMapAtom)[cid] ?? DEFAULT_CHAT_STYLE;
  const { defaultBubble: isDefault, ...style } = storedStyle;
  const resolvedStyle: ResolvedChatStyle = { ...style, isDefault };
  return { ...request, resolvedStyle };
}

/**
 * Fetches the style of a conversation, and stores it in `chatStyleConfigMapAtom` for the message
 * rows. If the request fails, the atom keeps the previous style.
 */
export function useSyncChatStyle(cid?: string) {
  const detailsQuery = useQuery({
    queryKey: [queryKeys.chatDetails, cid],
    queryFn: cid ? () => getChatDetails(cid) : skipToken,
    staleTime: STALE_TIME_MS,
    // Keep the data while no screen needs it, so that the style screens open without waiting.
    gcTime: Infinity,
  });
  const itemsQuery = useQuery({ ...createStoreItemsQuery(), enabled: !!cid, gcTime: Infinity });
  const details = detailsQuery.data;
  const items = itemsQuery.data;
  const isLoading = detailsQuery.isLoading || itemsQuery.isLoading;
  const legacyStyle = useAtomValue(legacyBubbleStyleAtom);

  // Use a layout effect, so that a screen never shows the old style when `isLoading` becomes false.
  useLayoutEffect(() => {
    if (!cid || !details) return;
    const isIncomplete = hasStyleFromShop(details) && items === undefined;
    // Wait for the shop items. If they cannot be fetched, an incomplete style is better than none,
    // but must not replace a complete one.
    if (isIncomplete && (isLoading || hasStoredStyle(cid))) return;
    storeStyle(cid, resolveChatStyle(details, items, legacyStyle));
  }, [cid, details, items, isLoading, legacyStyle]);

  const readAgain = () => {
    void detailsQuery.refetch();
    if (!items) void itemsQuery.refetch();
  };
  return { isLoading, details, readAgain };
}

/** Whether the style refers to a shop item, whose theme is only known from the list of items. */
const hasStyleFromShop = ({ chatBubbleSource, readStyleItemId }: ChatPersonalization): boolean =>
  chatBubbleSource === 'STORE_ITEM' || Boolean(readStyleItemId);

const hasStoredStyle = (cid: string): boolean =>
  atomStore.get(chatStyleConfigMapAtom)[cid] !== undefined;

/** Does nothing if the style is unchanged, because each change re-renders all messages. */
function storeStyle(cid: string, style: ChatStyleConfig): void {
  const storedStyle = atomStore.get(chatStyleConfigMapAtom)[cid];
  const isUnchanged = storedStyle && replaceEqualDeep(storedStyle, style) === storedStyle;
  if (isUnchanged) return;
  atomStore.set(chatStyleConfigMapAtom, (styles) => ({ ...styles, [cid]: style }));
}
