import { startSessionWork } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository, ownsChats, shouldUseDatabase } from '@/store';
import type { JobState } from '../../jobs/completionJob';
import { isUnchecked } from '../delivery/isUnchecked';
import type { ReplyInput } from '../types';
import { generateReply } from './generateReply';
import { judgeDebt } from './judgeDebt';
import { beginRetry, endRetry, noteHeard, noteUnheard } from './retryOrders';

/** Longer than any answer. */
const MOST_REPLIES = 100;

/** What the role has said to this message, with the bubbles that are still to show. */
async function getReplies(
  chatId: string,
  { id }: LocalMessage,
  shown: LocalMessage[],
): Promise<LocalMessage[]> {
  const stored = shouldUseDatabase(chatId)
    ? await MessageRepository.getMessages(chatId, { afterId: id, limit: MOST_REPLIES })
    : [];
  const later = [
    ...new Map([...shown, ...stored].map((message) => [message.id, message])).values(),
  ];
  // A chat that is opened at an old message does not show the next question.
  const next = later.find((message) => message.role === 'user' && !isUnchecked(message));
  return later.filter(
    ({ role, createdAt }) => role === 'assistant' && !(next && createdAt >= next.createdAt),
  );
}

/** Has the role answer the user's last message anew. The old answer stays until then. */
export async function retryReply(input: ReplyInput): Promise<void> {
  const { contact } = input;
  const messages = input.messages.filter((message) => !isUnchecked(message));
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;
  const { isOutlived } = startSessionWork();
  const replaces = await getReplies(contact.id, question, messages.slice(last + 1));
  const retry = beginRetry(contact.id, question.id);
  // A try may fail before it gets as far as the one before.
  let order: JobState | undefined = retry.isOrdered ? 'ordered' : undefined;
  const reply = await generateReply(input, {
    allMsgs: messages.slice(0, last + 1),
    replaces,
    bypassConcurrentGuard: true,
    idempotencyKey: retry.key,
    onJob(state) {
      order = state;
      if (state !== 'ended') noteUnheard(contact.id, retry);
    },
    onStored: () => noteHeard(contact.id, retry),
  });
  endRetry(retry);
  const isHandedOver = isOutlived() || !ownsChats();
  const debt = judgeDebt({ isHandedOver, isDone: reply !== undefined, order });
  if (debt === 'settled') noteHeard(contact.id, retry);
}
