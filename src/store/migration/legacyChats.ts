import { hashTextToUuid } from '@/core/app/hashTextToUuid';
import { SyncStorage } from '@/core/state';
import {
  parseMessageContent,
  type LocalMessage,
  type MessageSenderType,
  type SyncStatus,
} from '@/model';

/*
 * Reads the chats of early app versions, which stored each chat as a list in the key-value store.
 * The app no longer changes these lists, and deletes them when the user signs out.
 */

/** Returns the messages of a legacy chat, oldest first. Throws if the list is not valid JSON. */
export function getChatByIdSync_INTERNAL(chatId: string): LocalMessage[] {
  const messages: unknown = JSON.parse(SyncStorage.getItem(`chat:${chatId}`) || '[]');
  if (!Array.isArray(messages)) return [];
  return messages.filter((message) => message && typeof message === 'object');
}

const UUID_PATTERN = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

const MESSAGE_SENDER_TYPES: unknown[] = [
  'user',
  'assistant',
  'system',
] satisfies MessageSenderType[];
const SYNC_STATUSES: unknown[] = ['local', 'pending', 'synced', 'failed'] satisfies SyncStatus[];

/** Parses a time, which some app versions stored as a string. Returns 0 if the time is invalid. */
function parseTime(value: unknown): number {
  const time = typeof value === 'string' ? Number(value) || Date.parse(value) : value;
  return typeof time === 'number' && Number.isFinite(time) ? time : 0;
}

/** Returns a message's content as text. Some app versions stored an object instead. */
const toContentText = (value: unknown): string =>
  value && typeof value !== 'string' ? JSON.stringify(value) : String(value || '');

/** Replaces values of a wrong type. Otherwise, the database would reject the whole chat. */
const repairFields = (message: Partial<Record<keyof LocalMessage, unknown>>): LocalMessage => ({
  ...(message as LocalMessage),
  id: typeof message.id === 'string' ? message.id : '',
  role: MESSAGE_SENDER_TYPES.includes(message.role)
    ? (message.role as MessageSenderType)
    : 'assistant',
  content: toContentText(message.content),
  createdAt: parseTime(message.createdAt),
  syncStatus: SYNC_STATUSES.includes(message.syncStatus)
    ? (message.syncStatus as SyncStatus)
    : 'pending',
  syncedAt: parseTime(message.syncedAt) || undefined,
  serverMessageId:
    typeof message.serverMessageId === 'string' ? message.serverMessageId : undefined,
  version: typeof message.version === 'number' ? message.version : undefined,
});

/**
 * Replaces invalid and duplicate message ids, and makes each message later than the one before. The
 * same message always gets the same new id, so that a second upload creates no duplicates.
 */
export function convertLegacyMessages(chatId: string, messages: object[]): LocalMessage[] {
  const ids = new Set<string>();
  const newIdsByInvalidId = new Map<string, string>();
  let time = 0;
  const converted = messages.map((legacyMessage, i) => {
    const message = repairFields(legacyMessage);
    time = Math.max(message.createdAt, time + 1);
    const { id, syncStatus, serverMessageId } = message;
    const isUsable = UUID_PATTERN.test(id) || (id && (syncStatus === 'synced' || serverMessageId));
    const uniqueId =
      isUsable && !ids.has(id)
        ? id
        : hashTextToUuid(`${chatId} ${i} ${JSON.stringify(legacyMessage)}`);
    ids.add(uniqueId);
    if (id && !isUsable) newIdsByInvalidId.set(id, uniqueId);
    return { ...message, id: uniqueId, createdAt: time };
  });
  return converted.map((message) => replaceQuotedId(message, newIdsByInvalidId));
}

/** Replaces the id of the quoted message if it has changed. `newIds` maps old ids to new ids. */
export function replaceQuotedId(
  message: LocalMessage,
  newIds: ReadonlyMap<string, string>,
): LocalMessage {
  if (newIds.size === 0) return message;
  const { quotedMessage, ...content } = parseMessageContent(message.content);
  const id = quotedMessage && newIds.get(quotedMessage.id);
  if (!id) return message;
  const newContent = { ...content, quotedMessage: { ...quotedMessage, id } };
  return { ...message, content: JSON.stringify(newContent) };
}
