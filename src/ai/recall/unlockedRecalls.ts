import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { hydrateRoleRecallThoughts } from './roleRecallThoughts';

/*
 * Stores which recalled messages the user has paid to view, by chat. This record on the device
 * ensures that the user never pays twice, even if the server has not recorded the payment.
 */

export const getRoleRecallUnlockStorageKey = (chatId: string): string =>
  `${STORAGE_KEYS.ROLE_RECALL_UNLOCKED_IDS_PREFIX}:${chatId}`;

export const getUnlockedRoleRecallIds = (chatId: string): string[] =>
  readStoredJson<unknown[]>(getRoleRecallUnlockStorageKey(chatId), []).filter(
    (id): id is string => typeof id === 'string' && id !== '',
  );

export const isRoleRecallUnlocked = (chatId: string, messageId: string): boolean =>
  getUnlockedRoleRecallIds(chatId).includes(messageId);

function recordPaymentsToViewRecalledMessages(chatId: string, messageIds: readonly string[]): void {
  const knownIds = getUnlockedRoleRecallIds(chatId);
  const allIds = [...new Set([...knownIds, ...messageIds])];
  if (allIds.length === knownIds.length) return;
  SyncStorage.trySetItem(getRoleRecallUnlockStorageKey(chatId), JSON.stringify(allIds));
}

export const markRoleRecallUnlocked = (chatId: string, messageId: string): void =>
  recordPaymentsToViewRecalledMessages(chatId, [messageId]);

/**
 * Records which recalled messages the user has already paid for on another device, so that the user
 * can read them on this device without paying again.
 */
export const syncRoleRecallPeekedFromServer = (
  chatId: string,
  messages: readonly LocalMessage[],
): void =>
  recordPaymentsToViewRecalledMessages(
    chatId,
    messages.filter(({ isPeeked }) => isPeeked).map(({ id }) => id),
  );

/** Sets `isPeeked` on the recalled messages that the user has already paid to read. */
export function hydrateRoleRecallPeekState(
  chatId: string,
  messages: LocalMessage[],
): LocalMessage[] {
  const unlocked = new Set(getUnlockedRoleRecallIds(chatId));
  return messages.map((message) =>
    message.isPeeked || !unlocked.has(message.id) ? message : { ...message, isPeeked: true },
  );
}

/**
 * Whether the user has paid to read a message that the role has recalled. The user may have paid on
 * another device.
 */
export const isRoleRecallPeeked = (chatId: string, { id, isPeeked }: LocalMessage): boolean =>
  !!isPeeked || isRoleRecallUnlocked(chatId, id);

/**
 * Adds data from this device to the messages that the role has recalled (taken back): whether the
 * user has paid to read them, and the role's thoughts.
 */
export function applyRoleRecallLocalState(
  chatId: string,
  messages: LocalMessage[],
  { syncPeeked = false }: { syncPeeked?: boolean } = {},
): LocalMessage[] {
  if (syncPeeked) syncRoleRecallPeekedFromServer(chatId, messages);
  return hydrateRoleRecallThoughts(chatId, hydrateRoleRecallPeekState(chatId, messages));
}
