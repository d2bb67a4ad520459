import { replaceEqualDeep, skipToken, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { atomStore, useAtomValue } from '@/core/state';
import { getChatDetails, type ChatDetails, type ChatPersonalization } from '@/store/sync';
import { chatStyleConfigMapAtom, type ChatStyleConfig } from '../message/style/chatStyle';
import { legacyBubbleStyleAtom } from './legacyBubbleStyle';
import { resolveChatStyle, type ResolvedChatStyle } from './resolveChatStyle';
import { createShopItemsQuery } from './storeItems';

/*
 * How message rows get the style of their conversation: `useChatStyle` fetches it from the server and
 * stores a copy in `chatStyleConfigMapAtom`. The rows read this copy with `useChatStyleConfig`. The
 * copy also stays on the device, so chats keep their style offline. Only this file changes the copy.
 */

const STALE_TIME_MS = 5 * 60_000;

/**
 * Reads the style of a conversation from the device, and renames the stored field `defaultBubble`
 * to `isDefault`.
 */
function readStoredStyle(cid: string): ResolvedChatStyle | undefined {
  const storedStyle = atomStore.get(chatStyleConfigMapAtom)[cid];
  if (!storedStyle) return undefined;
  const { defaultBubble: isDefault, ...style } = storedStyle;
  return { ...style, isDefault };
}

/**
 * Stores the chat's style on this device, unless the style is unchanged. Each change re-renders all
 * messages.
 */
function storeStyle(cid: string, { isDefault, ...style }: ResolvedChatStyle): void {
  const newStyle: ChatStyleConfig = { ...style, defaultBubble: isDefault };
  const storedStyle = atomStore.get(chatStyleConfigMapAtom)[cid];
  const isUnchanged = storedStyle && replaceEqualDeep(storedStyle, newStyle) === storedStyle;
  if (isUnchanged) return;
  atomStore.set(chatStyleConfigMapAtom, (styles) => ({ ...styles, [cid]: newStyle }));
}

/**
 * Whether the style refers to a shop item. If true, the shop items must be fetched to find the
 * item's theme.
 */
const usesShopItem = ({ chatBubbleSource, readStyleItemId }: ChatPersonalization): boolean =>
  chatBubbleSource === 'STORE_ITEM' || Boolean(readStyleItemId);

interface FetchedStyle {
  /** The style on the server. If it is not known, the stored copy. */
  resolvedStyle: ResolvedChatStyle;
  isKnown: boolean;
  /** Whether the style is still being fetched. False after a failed request. */
  isLoading: boolean;
  /**
   * The settings of the conversation. They can be loaded while `isKnown` is still false, because a
   * style from the shop also needs the list of shop items.
   */
  details?: ChatDetails;
  readAgain: () => void;
}

function useFetchedStyle(cid?: string): FetchedStyle {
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
    ...createShopItemsQuery(),
    enabled: !!cid,
    gcTime: Infinity,
  });
  const legacyStyle = useAtomValue(legacyBubbleStyleAtom);
  const isKnown = Boolean(details && (items || !usesShopItem(details)));
  const resolvedStyle = useMemo(() => {
    const fetchedStyle = resolveChatStyle(details, items, legacyStyle);
    if (isKnown || !cid) return fetchedStyle;
    // Reading the stored copy without a subscription is safe, because only `useChatStyle` changes
    // the copy.
    return readStoredStyle(cid) ?? fetchedStyle;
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
 * Fetches the style of a conversation, and stores the copy for its message rows. To only read the
 * copy, use `useChatStyleConfig`.
 */
export function useChatStyle(cid?: string) {
  const style = useFetchedStyle(cid);
  const { isLoading, resolvedStyle } = style;
  useEffect(() => {
    // Store the style even if a request has failed. `resolvedStyle` then contains the style that
    // this device already has, or else the parts that were fetched, such as custom colours.
    if (cid && !isLoading) storeStyle(cid, resolvedStyle);
  }, [cid, isLoading, resolvedStyle]);
  return style;
}

/** Fetches the style of a chat and stores it on the device, where the message bubbles read it. */
export function useRefreshChatStyle(cid?: string): void {
  useChatStyle(cid);
}
