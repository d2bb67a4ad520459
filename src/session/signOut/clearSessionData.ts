import { RESET } from 'jotai/utils';
import { apiClient } from '@/core/api';
import {
  appEvents,
  EVENTS,
  getSessionGeneration,
  invalidateSessionGeneration,
} from '@/core/events';
import { getUserId, resetProfileLoaded } from '@/core/profile';
import {
  groupCreateEntryRedDotSeenAtom,
  groupPlusRedDotSeenAtom,
  groupsAtom,
  KEYS_KEPT_AT_LOGOUT,
  resetAll,
  setBindCidReadyEmitted,
  STORAGE_KEYS,
  store,
  SyncStorage,
} from '@/core/state';
import { memoryListMapAtom, pauseAndDrainContactMemorySync } from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import { migrateFromKVStore, resetMigration, resetMigrationFlag } from '@/store/migration';
import { deleteLocalMomentsBackup, saveLocalMomentsBackup } from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { upstairs } from './upstairs';

export interface CleanUpOptions {
  /** Cleans up although somebody is signed in. */
  force?: boolean;
  /** False deletes what otherwise waits for the next sign-in: the moments, and unsent messages. */
  preserveMoments?: boolean;
}

const removeStoredKeys = (): void =>
  Object.values(STORAGE_KEYS)
    .filter((key) => !KEYS_KEPT_AT_LOGOUT.includes(key))
    .forEach(SyncStorage.removeItem);

function resetSessionAtoms(): void {
  store.set(groupsAtom, RESET);
  store.set(groupPlusRedDotSeenAtom, RESET);
  store.set(groupCreateEntryRedDotSeenAtom, RESET);
  store.set(memoryListMapAtom, RESET);
}

/** The order matters: who still works for the session stops before the data goes. */
async function cleanUp(
  { force, preserveMoments }: CleanUpOptions,
  isOurs: () => boolean,
): Promise<void> {
  if (!force && apiClient.getToken()) return;
  const generation = getSessionGeneration();
  const userId = getUserId();
  await pauseAndDrainContactMemorySync('session-ending');
  // Only what is in the database is kept for the user's return. A failure has been logged.
  if (preserveMoments !== false) await migrateFromKVStore().catch(() => undefined);
  if (generation !== getSessionGeneration() || userId !== getUserId() || !isOurs()) {
    throw new Error('Account changed during session cleanup');
  }
  if (preserveMoments === false) deleteLocalMomentsBackup();
  else saveLocalMomentsBackup();

  invalidateSessionGeneration();
  removeStoredKeys();
  resetProfileLoaded();
  resetAll();
  upstairs.forgetBubbleStyles?.();
  resetSessionAtoms();
  clearAllHistory();
  resetMigrationFlag();
  resetMigration();
  setBindCidReadyEmitted(false);
  upstairs.stopBackgroundMessages?.();
  upstairs.cancelBlockedFlows?.();
  appEvents.emit(EVENTS.LOGOUT);
  await resetDatabase_INTERNAL({ keepsUnsent: preserveMoments !== false });
}

let lastCleanUp: Promise<unknown> = Promise.resolve();

/**
 * Removes what the device holds of the account, but not its tokens. One clean-up waits for the
 * other: a sign-in in the middle of a sign-out finds the former account gone. It rejects before
 * anything is removed when `isOurs` no longer holds.
 */
export function clearSessionData(options: CleanUpOptions = {}, isOurs = () => true): Promise<void> {
  const turn = lastCleanUp.then(() => cleanUp(options, isOurs));
  lastCleanUp = turn.catch(() => undefined);
  return turn;
}
