import { replaceEqualDeep, skipToken, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { store, useAtomValue } from '@/core/state';
import { getChatDetails, type ChatPersonalization } from '@/store/sync';
import { chatStyleConfigMapAtom, type ChatStyleConfig } from '../message/style/chatStyle';
import { legacyBubbleStyleAtom } from './legacyBubbleStyle';
import { resolveChatStyle, type ResolvedChatStyle } from './resolveChatStyle';
import { storeItemsQuery } from './storeItems';

const FRESH_FOR_MS = 5 * 60_000;

/** Hands a style to the bubbles. They are drawn again only for another one. */
function publish(cid: string, style: ChatStyleConfig): void {
  const known = store.get(chatStyleConfigMapAtom)[cid];
  if (known && replaceEqualDeep(known, style) === known) return;
  store.set(chatStyleConfigMapAtom, (styles) => ({ ...styles, [cid]: style }));
}

/** How a conversation looked when that was last read. */
function getKeptStyle(cid?: string): ResolvedChatStyle | undefined {
  const kept = cid && store.get(chatStyleConfigMapAtom)[cid];
  if (!kept) return undefined;
  const { defaultBubble: isDefault, ...style } = kept;
  return { ...style, isDefault };
}

/** Only the store's list says how its items look. */
const wearsItem = ({ chatBubbleSource, readStyleItemId }: ChatPersonalization): boolean =>
  chatBubbleSource === 'STORE_ITEM' || Boolean(readStyleItemId);

/** Looks up how a conversation looks, and keeps its bubbles up to date with that. */
export function useChatStyle(cid?: string) {
  const {
    data: details,
    isLoading: areDetailsLoading,
    isPaused,
    refetch,
  } = useQuery({
    queryKey: [queryKeys.chatDetails, cid],
    queryFn: cid ? () => getChatDetails(cid) : skipToken,
    staleTime: FRESH_FOR_MS,
    // A chat that is opened again without a network keeps its look.
    gcTime: Infinity,
  });
  const { data: items, isLoading: areItemsLoading } = useQuery({
    ...storeItemsQuery(),
    enabled: !!cid,
    gcTime: Infinity,
  });
  const legacyStyle = useAtomValue(legacyBubbleStyleAtom);
  const isLoading = areDetailsLoading || areItemsLoading;
  const isKnown = Boolean(details && (items || !wearsItem(details)));
  const resolvedStyle = useMemo(
    () => (!isKnown && getKeptStyle(cid)) || resolveChatStyle(details, items, legacyStyle),
    [cid, isKnown, details, items, legacyStyle],
  );

  useEffect(() => {
    if (!cid || isLoading) return;
    const { isDefault, ...style } = resolvedStyle;
    publish(cid, { ...style, defaultBubble: isDefault });
  }, [cid, isLoading, resolvedStyle]);

  return {
    resolvedStyle,
    /** What is resolved is the chat's own, and no stand-in for what could not be read. */
    isKnown,
    isLoading,
    details,
    isOffline: isPaused,
    readAgain: () => void refetch(),
  };
}
