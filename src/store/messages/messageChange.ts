import {
  getGroupMessageFields,
  parseMessageContent,
  type LocalMessage,
  type ParsedMessageContent,
  type SyncStatus,
} from '@/model';

/**
 * A change of a message's content. Must be JSON data, because the offline queue stores the change
 * until the database is ready.
 */
export type MessageChange = (
  | { content: string }
  /**
   * Replaces individual fields of the content, but only in messages of these `kinds`. For example,
   * a recalled message has another kind, so it stays unchanged. Null removes a field.
   */
  | { fields: Record<string, unknown>; kinds: ParsedMessageContent['type'][] }
) & {
  /**
   * Whether to change the message only on this device, without an upload. Pass true if the server
   * already has the change or does not need the change.
   */
  isOnlyHere?: boolean;
};

/**
 * Builds a change that sets individual fields of a message's content, and deletes fields whose new
 * value is undefined. Messages of other `kinds` stay unchanged.
 */
export const buildMessageFieldChange = (
  kinds: ParsedMessageContent['type'][],
  fields: object,
  { isOnlyHere = false }: Pick<MessageChange, 'isOnlyHere'> = {},
): MessageChange => ({
  kinds,
  // JSON drops undefined fields, so null marks the fields to remove.
  fields: Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? null])),
  isOnlyHere,
});

/** Returns the changed message, or the same object if the change has no effect. */
export function applyMessageChange(message: LocalMessage, change: MessageChange): LocalMessage {
  const content =
    'fields' in change
      ? replaceContentFields(message.content, change)
      : keepGroupFields(message.content, change.content);
  if (content === message.content) return message;
  return {
    ...message,
    content,
    // Increment the version, so that older copies of the message cannot overwrite the change.
    version: (message.version ?? 1) + 1,
    syncStatus: change.isOnlyHere ? message.syncStatus : getSyncStatusAfterChange(message, content),
  };
}

/** Copies the fields that only messages in groups have, such as the sender, to the new content. */
function keepGroupFields(oldContent: string, newContent: string): string {
  const groupFields = getGroupMessageFields(oldContent);
  if (Object.keys(groupFields).length === 0) return newContent;
  return JSON.stringify({ ...parseMessageContent(newContent), ...groupFields });
}

function replaceContentFields(
  content: string,
  { fields, kinds }: Extract<MessageChange, { fields: object }>,
): string {
  const action = parseMessageContent(content);
  if (!kinds.includes(action.type)) return content;
  const values = Object.entries(fields).map(([name, value]) => [name, value ?? undefined]);
  return JSON.stringify({ ...action, ...Object.fromEntries(values) });
}

/**
 * Returns "pending" if the changed message can be uploaded now. Otherwise, returns the current
 * status, for example because the text must be moderated or the file must be uploaded first.
 */
function getSyncStatusAfterChange(
  { syncStatus }: LocalMessage,
  content: string,
): SyncStatus | undefined {
  const action = parseMessageContent(content);
  if (action.type === 'user_image') return action.qiniuUrl ? 'pending' : syncStatus;
  if (action.type === 'user_voice') {
    // Upload a recording only after its speech recognition, because the server needs the sound and
    // the text.
    return action.qiniuUrl && action.status === 'completed' ? 'pending' : syncStatus;
  }
  return syncStatus === 'local' ? 'local' : 'pending';
}
