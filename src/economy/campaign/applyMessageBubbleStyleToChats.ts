import { waitWithTimeout } from '@/core/api';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, contactsAtom, groupsAtom } from '@/core/state';
import { changeChatStyle, type ChatDetails } from '@/store/sync';

export function getServerIdsOfAllChats(): string[] {
  const chats = [...atomStore.get(contactsAtom), ...atomStore.get(groupsAtom)];
  return [...new Set(chats.flatMap(({ cid }) => cid || []))];
}

/** Changes the bubble style of one chat. Rejects after a sign-out. */
async function applyMessageBubbleStyleToChat(
  cid: string,
  chatBubbleItemId: string,
  signal: AbortSignal,
): Promise<void> {
  const style = { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId } as const;
  await rejectIfAborted(signal, changeChatStyle(cid, style));
  queryClient.setQueryData<ChatDetails>([queryKeys.chatDetails, cid], (current) => {
    if (!current) return current;
    const { customChatBubbleConfig: _, ...details } = current;
    return { ...details, ...style };
  });
}

/**
 * Applies a bubble style from the store to the messages of the given chats. If one update fails,
 * still updates the other chats, and then rejects. Rejects with AbortedError after a sign-out.
 */
export async function applyMessageBubbleStyleToChats(
  itemId: string,
  cids: string[],
): Promise<void> {
  const signal = getSessionSignal();
  const updates = await Promise.allSettled(
    cids.map((cid) => applyMessageBubbleStyleToChat(cid, itemId, signal)),
  );
  throwIfAborted(signal);
  // Load the new bubble on the open screens. Wait only a few seconds, because the user sees a
  // loading state until this function ends.
  const outdatedKeys = [[queryKeys.chatDetails], [queryKeys.storeItems, 'PERSONALIZATION']];
  await waitWithTimeout(
    Promise.all(outdatedKeys.map((queryKey) => queryClient.invalidateQueries({ queryKey }))),
  );
  const failedUpdate = updates.find((update) => update.status === 'rejected');
  if (failedUpdate) throw failedUpdate.reason;
}
