import { waitBriefly } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { contactsAtom, groupsAtom, store } from '@/core/state';
import { getChatDetails, updateConversationPersonalization, type ChatDetails } from '@/store/sync';

/** The conversations of all roles and groups, each once. */
export function getAllCids(): string[] {
  const chats = [...store.get(contactsAtom), ...store.get(groupsAtom)];
  return [...new Set(chats.flatMap(({ cid }) => cid || []))];
}

async function apply(cid: string, chatBubbleItemId: string): Promise<void> {
  const signal = getSessionSignal();
  const queryKey = [queryKeys.chatDetails, cid];
  const { readStyleItemId } =
    queryClient.getQueryData<ChatDetails>(queryKey) ?? (await getChatDetails(cid));
  // Another account may have signed in, whose token the next request would bear.
  if (signal.aborted) return;
  const style = { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId } as const;
  await updateConversationPersonalization({ cid, ...style, readStyleItemId });
  if (signal.aborted) return;
  queryClient.setQueryData<ChatDetails>(queryKey, (known) => {
    if (!known) return known;
    const { customChatBubbleConfig: _, ...details } = known;
    return { ...details, ...style };
  });
}

/** Dresses every chat in a bubble of the store. It rejects when one of them fails. */
export async function applyToAllChats(itemId: string, cids: string[]): Promise<void> {
  const signal = getSessionSignal();
  await Promise.all(cids.map((cid) => apply(cid, itemId)));
  if (signal.aborted) return;
  const keys = [
    [queryKeys.chatDetails],
    [queryKeys.storeItems, 'PERSONALIZATION'],
    [queryKeys.storeItems, 'PERSONALIZATION', 'CHAT_BUBBLE_STYLE'],
  ];
  await waitBriefly(
    Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey }))),
  );
}
