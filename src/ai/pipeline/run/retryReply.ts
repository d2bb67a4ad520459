import { getSessionSignal } from '@/core/events';
import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { MessageRepository, ownsChats, shouldUseDatabase } from '@/store';
import { isUnchecked } from '../delivery/isUnchecked';
import type { ReplyInput, ReplyOutcome } from '../types';
import { generateReply } from './generateReply';

/**
 * Has the role reply again to the user's last message. The old reply stays until the new one is
 * stored.
 */
export async function retryReply(input: ReplyInput): Promise<void> {
  const { contact } = input;
  const messages = input.messages.filter((message) => !isUnchecked(message));
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;
  const signal = getSessionSignal();
  const replaces = await readReplies(contact.id, question, messages.slice(last + 1));
  const order = beginOrder(contact.id, question.id);
  const outcome = await generateReply(input, {
    allMsgs: messages.slice(0, last + 1),
    replaces,
    bypassConcurrentGuard: true,
    idempotencyKey: order.key,
    onJob(state) {
      // Stored at once: after a crash, the next retry must not be paid for again.
      if (state !== 'ended') storeOrder(contact.id, order);
    },
    onStored: () => removeOrder(contact.id, order),
  }).finally(() => activeKeys.delete(order.key));
  // After a sign-out, or in another tab, the user can still get the reply by its key.
  const isHandedOver = signal.aborted || !ownsChats();
  if (!isHandedOver && isOrderOver(outcome)) removeOrder(contact.id, order);
}

/** More messages than any reply has. */
const MAX_REPLY_MESSAGES = 100;

/** Reads what the role has replied to a message, including what has not appeared yet. */
async function readReplies(
  chatId: string,
  { id }: LocalMessage,
  shown: LocalMessage[],
): Promise<LocalMessage[]> {
  const stored = shouldUseDatabase(chatId)
    ? await MessageRepository.getMessages(chatId, { afterId: id, limit: MAX_REPLY_MESSAGES })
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

/** The order of a new reply. The server charges for each key only once. */
interface RetryOrder {
  questionId: string;
  key: string;
}

/**
 * By chat, the last order that may be paid for and has brought no reply yet. Only the user retries,
 * perhaps after a restart, since the old reply is still there.
 */
const openOrdersAtom = persistedAtom<Record<string, RetryOrder>>(STORAGE_KEYS.UNHEARD_RETRIES, {});

/** Keys of the orders that are in progress. Another retry meanwhile asks for another reply. */
const activeKeys = new Set<string>();

/** Continues the chat's open order if it is for the same question, or else creates one. */
function beginOrder(chatId: string, questionId: string): RetryOrder {
  const open = store.get(openOrdersAtom)[chatId];
  const isSame = open?.questionId === questionId && !activeKeys.has(open.key);
  const order = isSame ? open : { questionId, key: createId() };
  activeKeys.add(order.key);
  return order;
}

/** Whether the order's key can bring no other reply any more. */
const isOrderOver = (outcome: ReplyOutcome): boolean =>
  outcome.kind === 'answered' || ('jobState' in outcome && outcome.jobState === 'ended');

const storeOrder = (chatId: string, order: RetryOrder): void =>
  store.set(openOrdersAtom, (orders) => ({ ...orders, [chatId]: order }));

const removeOrder = (chatId: string, { key }: RetryOrder): void =>
  store.set(openOrdersAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
