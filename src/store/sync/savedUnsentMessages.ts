import { tryParse } from '@/core/app';
import { SyncStorage } from '@/core/state';
import { durableStore } from '@/platform/durable-storage';
import { createTaskQueue } from '@/platform/queue';
import type { MessageRow } from '../db/schema';
import { isCompleteRow } from './readUnsentMessageRows';

/*
 * The unsent messages that are saved outside of the message database, separately for each user.
 */

/**
 * Runs changes to the saved messages one after another. Otherwise, one of two simultaneous saves
 * could be lost.
 */
const enqueueChange = createTaskQueue();

const getStorageKey = (userId: string): string => `unsent_messages:${userId}`;

/** Leaves out incomplete rows. Otherwise, the database would reject all restored rows. */
function parseMessageRows(text: string | null): MessageRow[] {
  const rows = tryParse(text ?? '[]');
  return Array.isArray(rows) ? rows.filter(isCompleteRow) : [];
}

/** If several rows have the same id, returns only the first of them. */
function removeDuplicates(rows: MessageRow[]): MessageRow[] {
  const rowsById = new Map<string, MessageRow>();
  for (const row of rows) if (!rowsById.has(row.id)) rowsById.set(row.id, row);
  return [...rowsById.values()];
}

/**
 * Reads the saved messages from the durable store, and from the key-value store, which earlier app
 * versions used. On phones, both are the same store.
 */
export async function readSavedUnsentMessages(userId: string): Promise<MessageRow[]> {
  const durableRows = parseMessageRows(await durableStore.get(getStorageKey(userId)));
  const keyValueRows = parseMessageRows(SyncStorage.getItem(getStorageKey(userId)));
  return removeDuplicates([...durableRows, ...keyValueRows]);
}

async function removeUnsentMessagesFromStorage(userId: string): Promise<void> {
  await durableStore.remove(getStorageKey(userId));
  SyncStorage.removeItem(getStorageKey(userId));
}

export const deleteSavedUnsentMessages = (userId: string): Promise<void> =>
  enqueueChange(() => removeUnsentMessagesFromStorage(userId));

/**
 * Deletes the saved messages if they are the same as `restoredRows`, which are in the database now.
 * If more messages were saved in the meantime, keeps all saved messages for the next restore.
 */
export const deleteSavedCopiesIfRestored = (
  userId: string,
  restoredRows: readonly MessageRow[],
): Promise<void> =>
  enqueueChange(async () => {
    const savedRows = await readSavedUnsentMessages(userId);
    const isUnchanged = JSON.stringify(savedRows) === JSON.stringify(restoredRows);
    if (isUnchanged) await removeUnsentMessagesFromStorage(userId);
  });

/**
 * Saves unsent messages until their user signs in again, in addition to those saved earlier. Set
 * `replacesSaved` to false if a saved message with the same id may be newer.
 */
export async function saveUnsentMessages(
  userId: string,
  rows: MessageRow[],
  { replacesSaved = true } = {},
): Promise<void> {
  if (rows.length === 0) return;
  await enqueueChange(async () => {
    const savedRows = await readSavedUnsentMessages(userId);
    const rowsByPriority = replacesSaved ? [...rows, ...savedRows] : [...savedRows, ...rows];
    const allRows = removeDuplicates(rowsByPriority);
    await durableStore.set(getStorageKey(userId), JSON.stringify(allRows));
  });
}
