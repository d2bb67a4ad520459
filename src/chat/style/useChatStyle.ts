import { replaceEqualDeep, skipToken, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { atomStore, useAtomValue } from '@/core/state';
import { getChatDetails, type ChatDetails, type ChatPersonalization } from '@/store/sync';
import { chatStyleConfigMapAtom, type ChatStyleConfig } from '../message/style/chatStyle';
import { legacyBubbleStyleAtom } from './legacyBubbleStyle';
import { resolveChatStyle, type ResolvedChatStyle } from './resolveChatStyle';
import { createStoreItemsQuery } from './storeItems';

/*
 * How message rows get the style of their conversation: chat screens call `useSyncChatStyle`, which
 * fetches the style from the server and stores a copy in `chatStyleConfigMapAtom`. The rows read this
 * copy with `useChatStyleConfig`. The copy also stays on the device, so chats keep their style
 * offline. Only this file changes the copy.
 */

const STALE_TIME_MS = 5 * 60_000;

/**
 * Reads the style of a conversation from the device. The storage still uses the old name
 * `defaultBubble` for the field `isDefault`.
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
const hasStyleFromShop = ({ chatBubbleSource, readStyleItemId }: ChatPersonalization): boolean =>
  chatBubbleSource === 'STORE_ITEM' || Boolean(readStyleItemId);

interface FetchedChatStyle {
  /**
   * The style to show. Until the server's style is known, this is the copy on the device. Without a
   * copy, it consists of the parts that were fetched, and of default values.
   */
  resolvedStyle: ResolvedChatStyle;
  /** Whether `resolvedStyle` is the server's complete style. */
  isKnown: boolean;
  /** Whether the style is still being fetched. False after a failed request. */
  isLoading: boolean;
  /**
   * The settings of the conversation. They refer to shop items only by id, so a style from the shop
   * is not known until the list of shop items is loaded, too.
   */
  details?: ChatDetails;
  readAgain: () => void;
}

function useFetchedChatStyle(cid?: string): FetchedChatStyle {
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
  const isKnown = Boolean(details && (items || !hasStyleFromShop(details)));
  const resolvedStyle = useMemo(() => {
    const fetchedStyle = resolveChatStyle(details, items, legacyStyle);
    if (isKnown || !cid) return fetchedStyle;
    // There is no need to subscribe to the stored style: only `useChatStyle` changes it, and always
    // to the `resolvedStyle` that this hook returns.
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
 * Fetches and returns the style of a conversation. Also stores a copy of the style on this device,
 * which the message rows read.
 */
export function useChatStyle(cid?: string) {
  const style = useFetchedChatStyle(cid);
  const { isLoading, resolvedStyle } = style;
  useEffect(() => {
    // A failed request cannot replace the stored style with an incomplete one: while the server's
    // style is unknown, `resolvedStyle` is the stored style.
    if (cid && !isLoading) storeStyle(cid, resolvedStyle);
  }, [cid, isLoading, resolvedStyle]);
  return style;
}

/** Keeps the stored style of a conversation up to date, so that the message rows show it. */
export function useSyncChatStyle(cid?: string): void {
  useChatStyle(cid);
}
