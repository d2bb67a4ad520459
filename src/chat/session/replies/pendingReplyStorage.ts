import { reportError } from '@/core/diagnostics';
import { DurableValue } from './DurableValue';

/**
 * A reply that the user is still waiting for. Stored on the device, so that the app can fetch the
 * reply after a restart.
 */
export interface PendingReply {
  /**
   * The idempotency key for requesting the reply. The user pays only once, even if the app repeats
   * the request.
   */
  id: string;
  /** Id of the user's message to which the reply belongs. */
  messageId: string;
  /** When the user's message was written. Missing in records of earlier app versions. */
  messageTime?: number;
  /**
   * Whether the app has already requested this reply. The user may then have paid for it, even if
   * `jobId` is missing because the response was lost.
   */
  isOrdered?: boolean;
  /**
   * The server's job that writes the reply. It is paid for, so the app waits for it instead of
   * ordering again.
   */
  jobId?: string;
  /** Id of the campaign whose red packet (a gift of money) comes with the requested reply. */
  redPacketActivityId?: string;
}

/** The pending replies by the id of the chat, oldest first. */
type PendingRepliesByChat = Record<string, PendingReply[]>;

const reportStorageError = (error: unknown, operation: string): void =>
  reportError(error, { module: 'dueReplies', operation });

function mergeReplies(
  stored: PendingRepliesByChat,
  backup: PendingRepliesByChat,
): PendingRepliesByChat {
  const merged = { ...stored };
  for (const [chatId, replies] of Object.entries(backup)) {
    const all = [...(merged[chatId] ?? []), ...replies];
    merged[chatId] = [...new Map(all.map((reply) => [reply.id, reply])).values()];
  }
  return merged;
}

/**
 * Skips damaged records, so that the app still fetches all other replies. The user may already have
 * paid for these replies.
 */
function selectValidReplies(stored: unknown): PendingRepliesByChat {
  const chats = Object.entries(stored ?? {}).map(([chatId, records]: [string, unknown]) => {
    const replies = Array.isArray(records) ? records.filter(isPendingReply) : [];
    const isDamaged = !Array.isArray(records) || replies.length < records.length;
    if (isDamaged) {
      reportStorageError(new Error('The pending replies of a chat are damaged'), 'merge');
    }
    return [chatId, replies] as const;
  });
  return Object.fromEntries(chats);
}

function isPendingReply(record: unknown): record is PendingReply {
  const { id, messageId } = (record ?? {}) as Partial<PendingReply>;
  return typeof id === 'string' && typeof messageId === 'string';
}

const pendingReplies = new DurableValue<PendingRepliesByChat>({
  // These keys call pending replies "due". Do not rename the keys, or stored replies are lost.
  key: 'due_replies',
  backupKey: 'due_replies_news',
  parse: selectValidReplies,
  merge: mergeReplies,
  onError: reportStorageError,
});

/** Loads the pending replies of earlier starts of the app. Never rejects. */
export async function loadStoredReplies(): Promise<void> {
  await pendingReplies.load();
}

/**
 * Returns the pending replies of a chat. Until `loadStoredReplies` has ended, replies from earlier
 * starts of the app may be missing.
 */
export const getPendingReplies = (chatId: string): PendingReply[] =>
  pendingReplies.get()[chatId] ?? [];

/**
 * Changes the pending replies of a chat. Can be called before they are loaded. `update` must have
 * no side effects, because it may be called twice.
 */
export const changePendingReplies = (
  chatId: string,
  update: (replies: PendingReply[]) => PendingReply[],
): void =>
  pendingReplies.change(({ [chatId]: replies = [], ...others }) => {
    const remaining = update(replies);
    return remaining.length > 0 ? { ...others, [chatId]: remaining } : others;
  });
