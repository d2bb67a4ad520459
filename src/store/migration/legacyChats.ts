import { SyncStorage } from '@/core/state';
import type { LocalMessage, MessageRole, SyncStatus } from '@/model';
import { stableId } from './stableId';

/*
 * Earlier versions kept each chat as one list in the key-value store. These lists are only read;
 * a sign-out removes them.
 */

/** A chat as earlier versions left it, oldest message first. It fails when the list is no JSON. */
export function getChatByIdSync_INTERNAL(chatId: string): LocalMessage[] {
  const messages: unknown = JSON.parse(SyncStorage.getItem(`chat:${chatId}`) || '[]');
  return Array.isArray(messages) ? messages.filter((one) => one && typeof one === 'object') : [];
}

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

const ROLES: unknown[] = ['user', 'assistant', 'system'] satisfies MessageRole[];
const STATUSES: unknown[] = ['local', 'pending', 'synced', 'failed'] satisfies SyncStatus[];

/** Some versions wrote a time as text. 0 stands for none. */
function toTime(value: unknown): number {
  const time = typeof value === 'string' ? Number(value) || Date.parse(value) : value;
  return typeof time === 'number' && Number.isFinite(time) ? time : 0;
}

/** The action that other versions wrote as text may stand there as it is. */
const toText = (value: unknown): string =>
  value && typeof value !== 'string' ? JSON.stringify(value) : String(value || '');

/** One field of another type would keep the database from taking the whole chat. */
const repair = (message: Partial<Record<keyof LocalMessage, unknown>>): LocalMessage => ({
  ...(message as LocalMessage),
  id: typeof message.id === 'string' ? message.id : '',
  role: ROLES.includes(message.role) ? (message.role as MessageRole) : 'assistant',
  content: toText(message.content),
  createdAt: toTime(message.createdAt),
  syncStatus: STATUSES.includes(message.syncStatus)
    ? (message.syncStatus as SyncStatus)
    : 'pending',
  syncedAt: toTime(message.syncedAt) || undefined,
  serverMessageId:
    typeof message.serverMessageId === 'string' ? message.serverMessageId : undefined,
  version: typeof message.version === 'number' ? message.version : undefined,
});

/**
 * Gives old messages the form that the database needs: times that keep their order, and ids that
 * the server takes. They get the same ids each time, because an upload may have arrived without an
 * answer, and a damaged database gets a second copy.
 */
export function normalizeLegacyMessages(chatId: string, messages: object[]): LocalMessage[] {
  const ids = new Set<string>();
  let time = 0;
  return messages.map((written, i) => {
    const message = repair(written);
    time = Math.max(message.createdAt, time + 1);
    const { id, syncStatus, serverMessageId } = message;
    const isUsable = UUID.test(id) || (id && (syncStatus === 'synced' || serverMessageId));
    const ownId =
      isUsable && !ids.has(id) ? id : stableId(`${chatId} ${i} ${JSON.stringify(written)}`);
    ids.add(ownId);
    return { ...message, id: ownId, createdAt: time };
  });
}
