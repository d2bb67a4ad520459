import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ReplyInput } from '../types';
import { generateReply } from './generateReply';

/** What the role has said since, with the bubbles that are still to show. */
async function getReplies(
  chatId: string,
  { createdAt }: LocalMessage,
  shown: LocalMessage[],
): Promise<LocalMessage[]> {
  const stored = shouldUseDatabase(chatId)
    ? await MessageRepository.getMessages(chatId, { afterTime: createdAt })
    : [];
  const replies = [...shown, ...stored].filter(({ role }) => role === 'assistant');
  return [...new Map(replies.map((reply) => [reply.id, reply])).values()];
}

/** Has the role answer the user's last message anew. The old answer stays until then. */
export async function retryReply(input: ReplyInput): Promise<void> {
  const { contact, messages } = input;
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;
  await generateReply(input, {
    allMsgs: messages.slice(0, last + 1),
    replaces: await getReplies(contact.id, question, messages.slice(last + 1)),
  });
}
