import { tryParse } from '@/core/app';
import { SyncStorage } from '@/core/state';
import { durableStore } from '@/platform/durable-storage';
import type { MessageRow } from '../db/schema';
import { isCompleteRow } from './readUnsentMessageRows';

/*
 * The unsent messages that are saved outside of the message database, separately for each user.
 */

const getStorageKey = (userId: string): string => `unsent_messages:${userId}`;

function parseMessageRows(text: string | null): MessageRow[] {
  const rows = tryParse(text ?? '[]');
  return Array.isArray(rows) ? rows.filter(isCompleteRow) : [];
}

/**
 * Reads the saved messages from the durable store, and from the key-value store, which earlier app
 * versions used.
 */
export const readSavedUnsentMessages = async (userId: string): Promise<MessageRow[]> => [
  ...parseMessageRows(await durableStore.get(getStorageKey(userId))),
  ...parseMessageRows(SyncStorage.getItem(getStorageKey(userId))),
];

export async function deleteSavedUnsentMessages(userId: string): Promise<void> {
  await durableStore.remove(getStorageKey(userId));
  SyncStorage.removeItem(getStorageKey(userId));
}

/**
 * Saves unsent messages until their user signs in again. Keeps the messages that were saved
 * earlier.
 */
export async function saveUnsentMessages(userId: string, rows: MessageRow[]): Promise<void> {
  if (rows.length === 0) return;
  const savedRows = await readSavedUnsentMessages(userId);
  // Put the newer rows first: if two rows have the same id, only the first one is restored.
  await durableStore.set(getStorageKey(userId), JSON.stringify([...rows, ...savedRows]));
}
