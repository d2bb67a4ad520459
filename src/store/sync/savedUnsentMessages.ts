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

/** If several rows have the same id, returns only the last of them. */
const removeDuplicates = (rows: MessageRow[]): MessageRow[] => [
  ...new Map(rows.map((row) => [row.id, row])).values(),
];

/**
 * Reads the saved messages from the durable store, and from the key-value store, which earlier app
 * versions used. On phones, both are the same store.
 */
export async function readSavedUnsentMessages(userId: string): Promise<MessageRow[]> {
  const durableRows = parseMessageRows(await durableStore.get(getStorageKey(userId)));
  const keyValueRows = parseMessageRows(SyncStorage.getItem(getStorageKey(userId)));
  return removeDuplicates([...keyValueRows, ...durableRows]);
}

async function removeUnsentMessagesFromStorage(userId: string): Promise<void> {
  await durableStore.remove(getStorageKey(userId));
  SyncStorage.removeItem(getStorageKey(userId));
}

export const deleteSavedUnsentMessages = (userId: string): Promise<void> =>
  enqueueChange(() => removeUnsentMessagesFromStorage(userId));

/**
 * Passes the saved messages to `restore`, if there are any, and then deletes them. If more messages
 * were saved in the meantime, keeps all of them for the next call.
 */
export async function restoreSavedUnsentMessages(
  userId: string,
  restore: (rows: MessageRow[]) => Promise<void>,
): Promise<void> {
  const rows = await readSavedUnsentMessages(userId);
  if (rows.length === 0) return;
  await restore(rows);
  await enqueueChange(async () => {
    const savedRows = await readSavedUnsentMessages(userId);
    const isUnchanged = JSON.stringify(savedRows) === JSON.stringify(rows);
    if (isUnchanged) await removeUnsentMessagesFromStorage(userId);
  });
}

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
    const allRows = replacesSaved ? [...savedRows, ...rows] : [...rows, ...savedRows];
    await durableStore.set(getStorageKey(userId), JSON.stringify(removeDuplicates(allRows)));
  });
}
