import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import { createId } from '@/platform/ids';

/** The order of a new answer, which the server knows by its key. */
interface RetryOrder {
  questionId: string;
  key: string;
  /** The backend may have it, and be paid. */
  isOrdered?: boolean;
}

/**
 * By chat, the last order that may be paid for and whose answer nobody has heard. The old answer is
 * still there, so only the user asks again, perhaps after a restart.
 */
const unheardAtom = persistedAtom<Record<string, RetryOrder>>(STORAGE_KEYS.UNHEARD_RETRIES, {});

/** Another press meanwhile asks for another answer. */
const keysInHand = new Set<string>();

export function beginRetry(chatId: string, questionId: string): RetryOrder {
  const unheard = store.get(unheardAtom)[chatId];
  const isSame = unheard?.questionId === questionId && !keysInHand.has(unheard.key);
  const order = isSame ? unheard : { questionId, key: createId() };
  keysInHand.add(order.key);
  return order;
}

export const noteUnheard = (chatId: string, order: RetryOrder): void =>
  store.set(unheardAtom, (orders) => ({ ...orders, [chatId]: { ...order, isOrdered: true } }));

export const noteHeard = (chatId: string, { key }: RetryOrder): void =>
  store.set(unheardAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );

export const endRetry = ({ key }: RetryOrder): void => void keysInHand.delete(key);
