import { getUserId } from '@/core/profile';
import { readStoredJson } from '@/core/state';
import { writeNow } from '@/core/state/waitingWrites';
import type { LocalMessage } from '@/model';
import { keepThroughCrashes } from '@/platform/durable-storage';
import { isDatabaseInitialized } from '../db/connection';
import type { MessageChange } from '../messages/messageChange';

const KEY = 'offline_queue';
const copy = keepThroughCrashes(KEY);

interface QueuedFor {
  chatId: string;
  /** Whose chat it is; entries of earlier versions do not say. */
  userId?: string;
}

/**
 * What could not reach the server, a message to send or the deletion of one, and what the database
 * has yet to take.
 */
export type OfflineAction = QueuedFor &
  (
    | {
        type: 'send';
        payload: { messageId: string; message: LocalMessage };
        /** The message is not in the database, so the queue holds the only copy. */
        isOnlyCopy?: boolean;
      }
    | { type: 'delete'; payload: { messageId: string } }
    /** What the database is to change, and what it is to delete. */
    | { type: 'edit'; payload: { messageId: string; shown?: LocalMessage } & MessageChange }
    | { type: 'remove'; payload: { messageId: string } }
  );

export type OfflineQueueItem = OfflineAction & {
  id: string;
  createdAt: number;
  retryCount: number;
};

export type QueuedSend = Extract<OfflineQueueItem, { type: 'send' }>;

/** Oldest first. A sign-out leaves the queue alone, so it may hold entries of several accounts. */
export const OfflineQueue = {
  getQueue: () => readStoredJson<OfflineQueueItem[]>(KEY, []),

  /** Earlier versions did not note whose an entry is. */
  getOwn: (userId: string | undefined): OfflineQueueItem[] =>
    OfflineQueue.getQueue().filter((item) => (item.userId ?? userId) === userId),

  saveQueue(items: OfflineQueueItem[]): void {
    // On a full disk the queue is kept for this run, and the copy may still find room.
    writeNow(KEY, items);
    void copy.write(JSON.stringify(items));
  },

  enqueue: (action: OfflineAction): void => OfflineQueue.replace(() => false, [action]),

  /** Puts new entries in the place of others. A crash leaves either these or those. */
  replace(isOver: (item: OfflineQueueItem) => boolean, actions: OfflineAction[]): void {
    const createdAt = Date.now();
    const userId = getUserId();
    const items = actions.map((action) => {
      const id = `${createdAt}_${Math.random().toString(36).slice(2, 11)}`;
      return { userId, ...action, id, createdAt, retryCount: 0 };
    });
    OfflineQueue.saveQueue([...OfflineQueue.getQueue().filter((item) => !isOver(item)), ...items]);
  },

  hasAction: (chatId: string, type: OfflineAction['type'], messageId: string): boolean =>
    OfflineQueue.getQueue().some(
      (item) =>
        item.chatId === chatId && item.type === type && item.payload.messageId === messageId,
    ),

  clearByChatId(chatId: string): void {
    OfflineQueue.saveQueue(OfflineQueue.getQueue().filter((item) => item.chatId !== chatId));
  },

  remove(items: OfflineQueueItem[]): void {
    if (items.length) changeItems(items, () => []);
  },

  raiseRetryCount(items: OfflineQueueItem[]): void {
    changeItems(items, (item) => [{ ...item, retryCount: item.retryCount + 1 }]);
  },

  /** For when the database is gone with what the user had sent. */
  markOnlyCopies(userId: string): void {
    const sends = OfflineQueue.getOwn(userId).filter(({ type }) => type === 'send');
    if (sends.length) changeItems(sends, (item) => [{ ...item, userId, isOnlyCopy: true }]);
  },
};

/** What this run has found, and the newer queue if a crash had taken that back. */
export const queueAtStart = { items: OfflineQueue.getQueue(), newer: copy.readNewer() };

/** The queue may have grown since the items were read, so it is read again. */
function changeItems(
  items: OfflineQueueItem[],
  change: (item: OfflineQueueItem) => OfflineQueueItem[],
): void {
  const ids = new Set(items.map(({ id }) => id));
  OfflineQueue.saveQueue(
    OfflineQueue.getQueue().flatMap((item) => (ids.has(item.id) ? change(item) : [item])),
  );
}

export const queueSendMessage = (chatId: string, message: LocalMessage): void =>
  OfflineQueue.enqueue({
    type: 'send',
    chatId,
    payload: { message, messageId: message.id },
    isOnlyCopy: !isDatabaseInitialized(),
  });

export function queueDeleteMessage(chatId: string, messageId: string): void {
  if (OfflineQueue.hasAction(chatId, 'delete', messageId)) return;
  OfflineQueue.enqueue({ type: 'delete', chatId, payload: { messageId } });
}
