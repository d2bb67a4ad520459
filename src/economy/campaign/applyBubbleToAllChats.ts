import { waitWithTimeout } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { contactsAtom, groupsAtom, store } from '@/core/state';
import { getChatDetails, updateConversationPersonalization, type ChatDetails } from '@/store/sync';

/** Returns the ids of the conversations with all roles and groups, without duplicates. */
export function getAllCids(): string[] {
  const chats = [...store.get(contactsAtom), ...store.get(groupsAtom)];
  return [...new Set(chats.flatMap(({ cid }) => cid || []))];
}

async function applyBubbleToChat(cid: string, chatBubbleItemId: string): Promise<void> {
  const signal = getSessionSignal();
  const queryKey = [queryKeys.chatDetails, cid];
  // Send the current read-receipt style as well, because the request replaces both styles.
  const { readStyleItemId } =
    queryClient.getQueryData<ChatDetails>(queryKey) ?? (await getChatDetails(cid));
  // After a sign-out, the next request would be sent with another user's token.
  if (signal.aborted) return;
  const style = { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId } as const;
  await updateConversationPersonalization({ cid, ...style, readStyleItemId });
  if (signal.aborted) return;
  queryClient.setQueryData<ChatDetails>(queryKey, (current) => {
    if (!current) return current;
    const { customChatBubbleConfig: _, ...details } = current;
    return { ...details, ...style };
  });
}

/** Applies a chat bubble from the store to all given conversations. Rejects if any update fails. */
export async function applyBubbleToAllChats(itemId: string, cids: string[]): Promise<void> {
  const signal = getSessionSignal();
  await Promise.all(cids.map((cid) => applyBubbleToChat(cid, itemId)));
  if (signal.aborted) return;
  const outdatedKeys = [
    [queryKeys.chatDetails],
    [queryKeys.storeItems, 'PERSONALIZATION'],
    [queryKeys.storeItems, 'PERSONALIZATION', 'CHAT_BUBBLE_STYLE'],
  ];
  await waitWithTimeout(
    Promise.all(outdatedKeys.map((queryKey) => queryClient.invalidateQueries({ queryKey }))),
  );
}
