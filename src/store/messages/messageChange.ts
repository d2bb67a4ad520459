import { readContent, type LocalMessage, type StoredAction, type SyncStatus } from '@/model';

/** What becomes of a message. It is data, so that it can wait for the database as messages do. */
export type MessageChange = (
  | { content: string }
  /**
   * These take the place of single fields, and null empties one. A message that is of no such kind
   * any more stays: it may have been taken back meanwhile.
   */
  | { fields: Record<string, unknown>; kinds: StoredAction['type'][] }
) & {
  /** The server knows it already, or has no business with it. */
  isOnlyHere?: boolean;
};

/** Changes fields of a message that is of one of these kinds; those that are undefined are emptied. */
export const changeFields = (
  kinds: StoredAction['type'][],
  fields: object,
  isOnlyHere = false,
): MessageChange => ({
  kinds,
  // JSON has no other way to say it.
  fields: Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? null])),
  isOnlyHere,
});

/** The message as it is after the change, or the same one when there is nothing to change. */
export function applyChange(message: LocalMessage, change: MessageChange): LocalMessage {
  const content = 'fields' in change ? layOver(message.content, change) : change.content;
  if (content === message.content) return message;
  return {
    ...message,
    content,
    // Whatever was read before is older, and does not take the change back.
    version: (message.version ?? 1) + 1,
    syncStatus: change.isOnlyHere ? message.syncStatus : getNextStatus(message, content),
  };
}

function layOver(
  content: string,
  { fields, kinds }: Extract<MessageChange, { fields: object }>,
): string {
  const action = readContent(content);
  if (!kinds.includes(action.type)) return content;
  const values = Object.entries(fields).map(([name, value]) => [name, value ?? undefined]);
  return JSON.stringify({ ...action, ...Object.fromEntries(values) });
}

/** A changed message travels again, but none goes ahead of its check or of its file. */
function getNextStatus({ syncStatus }: LocalMessage, content: string): SyncStatus | undefined {
  const action = readContent(content);
  if (action.type === 'user_image') return action.qiniuUrl ? 'pending' : syncStatus;
  if (action.type === 'user_voice') {
    // It travels as the words that it says.
    return action.qiniuUrl && action.status === 'completed' ? 'pending' : syncStatus;
  }
  return syncStatus === 'local' ? 'local' : 'pending';
}
