import { applyRoleRecallLocalState } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { comingIds } from './comingIds';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

/** Adds messages that were read to those that are shown. */
export function showMessages(chat: OpenChat, messages: LocalMessage[]): void {
  const read = withoutComing(chat, messages).filter(
    ({ id }) => !chat.deletedIds.has(id) && !comingIds.has(id),
  );
  // Only the server's messages say what the user has looked at on another device.
  const known = applyRoleRecallLocalState(chat.chatId, read, { syncPeeked: true });
  // The chat could not be loaded before. A failure further up waits for the reader.
  if (!chat.getView().hasMore) chat.change({ loadMoreFailed: false });
  chat.setMessages((shown) => mergeRehydratedMessages(shown, known));
}

/**
 * A reply's messages are stored before each is shown in its turn. What the role has said since is
 * therefore left until the reply is over.
 */
function withoutComing(chat: OpenChat, messages: LocalMessage[]): LocalMessage[] {
  const { status, messages: shown } = chat.getView();
  if (status !== 'streaming') return messages;
  const isOfRole = ({ role }: LocalMessage) => role === 'assistant';
  // Where nothing of the role is shown yet, what stands above the rest is no part of the reply.
  const newest = (shown.findLast(isOfRole) ?? shown[0])?.createdAt ?? Infinity;
  const known = messages.filter((one) => !isOfRole(one) || one.createdAt <= newest);
  if (known.length < messages.length) chat.isReloadDue = true;
  return known;
}
