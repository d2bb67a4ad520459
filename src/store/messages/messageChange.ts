import {
  parseMessageContent,
  type LocalMessage,
  type StoredAction,
  type SyncStatus,
} from '@/model';

/**
 * A change of a message's content. It is plain data, so that it can be stored in the offline queue
 * until the database is ready.
 */
export type MessageChange = (
  | { content: string }
  /**
   * Replaces single fields of the content; null removes a field. Messages of other kinds stay
   * unchanged, for example one that was recalled in the meantime.
   */
  | { fields: Record<string, unknown>; kinds: StoredAction['type'][] }
) & {
  /** Whether the change is not uploaded: the server has it already, or does not need it. */
  isOnlyHere?: boolean;
};

/** Builds a change of fields for messages of the given kinds. Undefined fields are removed. */
export const buildFieldChange = (
  kinds: StoredAction['type'][],
  fields: object,
  isOnlyHere = false,
): MessageChange => ({
  kinds,
  // JSON drops undefined fields, so null marks the fields to remove.
  fields: Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? null])),
  isOnlyHere,
});

/** Returns the changed message, or the same object if the change has no effect. */
export function applyMessageChange(message: LocalMessage, change: MessageChange): LocalMessage {
  const content = 'fields' in change ? replaceFields(message.content, change) : change.content;
  if (content === message.content) return message;
  return {
    ...message,
    content,
    // The higher version keeps older copies from overwriting the change.
    version: (message.version ?? 1) + 1,
    syncStatus: change.isOnlyHere ? message.syncStatus : getNextStatus(message, content),
  };
}

function replaceFields(
  content: string,
  { fields, kinds }: Extract<MessageChange, { fields: object }>,
): string {
  const action = parseMessageContent(content);
  if (!kinds.includes(action.type)) return content;
  const values = Object.entries(fields).map(([name, value]) => [name, value ?? undefined]);
  return JSON.stringify({ ...action, ...Object.fromEntries(values) });
}

/**
 * Returns "pending" if the changed message can be uploaded again. Otherwise its status stays: the
 * text has not been checked yet, or the file of the image or recording is not uploaded yet.
 */
function getNextStatus({ syncStatus }: LocalMessage, content: string): SyncStatus | undefined {
  const action = parseMessageContent(content);
  if (action.type === 'user_image') return action.qiniuUrl ? 'pending' : syncStatus;
  if (action.type === 'user_voice') {
    // The server needs the recognized text of a recording, too.
    return action.qiniuUrl && action.status === 'completed' ? 'pending' : syncStatus;
  }
  return syncStatus === 'local' ? 'local' : 'pending';
}
