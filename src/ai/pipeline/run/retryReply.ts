import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { isUnchecked } from '../delivery/isUnchecked';
import type { ReplyInput } from '../types';
import { getChatReplies } from './ChatReplies';
import { generateReply } from './generateReply';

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
  const { lostRetries } = getChatReplies(contact.id);
  const idempotencyKey = lostRetries.get(question.id) ?? createId();
  // Another press meanwhile asks for another answer.
  lostRetries.delete(question.id);
  let mayBePaid = false;
  const reply = await generateReply(input, {
    allMsgs: messages.slice(0, last + 1),
    replaces: await getReplies(contact.id, question, messages.slice(last + 1)),
    bypassConcurrentGuard: true,
    idempotencyKey,
    onJob: (state) => {
      mayBePaid = state !== 'ended';
    },
  });
  if (reply === undefined && mayBePaid) lostRetries.set(question.id, idempotencyKey);
}
