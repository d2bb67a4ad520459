import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, abortSession, appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { getUserId, resetProfileLoaded } from '@/core/profile';
import { KEYS_KEPT_AT_LOGOUT, resetAll, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { createQueue } from '@/platform/queue';
import {
  forgetWaitingMemories,
  keepWaitingMemories,
  pauseAndDrainContactMemorySync,
} from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import {
  migrateFromKVStore,
  readUncopiedChats,
  resetMigration,
  resetMigrationFlag,
} from '@/store/migration';
import { keepUnsent } from '@/store/sync/unsentMessages';
import { deleteLocalMomentsBackup, saveLastMomentsBackup } from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { upstairs } from './upstairs';

export interface CleanUpOptions {
  /** Cleans up although somebody is signed in. */
  force?: boolean;
  /** False deletes what otherwise waits for the next sign-in: moments, unsent messages, memories. */
  preserveMoments?: boolean;
}

const removeStoredKeys = (): void =>
  Object.values(STORAGE_KEYS)
    .filter((key) => !KEYS_KEPT_AT_LOGOUT.includes(key))
    .forEach(SyncStorage.removeItem);

/** The chats of earlier versions go with the session; only the database is kept for its user. */
async function keepOldChats(userId?: string): Promise<void> {
  try {
    await migrateFromKVStore();
  } catch {
    // The failure has been logged.
    if (userId) await keepUnsent(userId, readUncopiedChats()).catch(() => undefined);
  }
}

/**
 * Keeps for its user what the server does not have. No failure may hold the end of a session up, or
 * nobody else could sign in any more. The result tries again what had no room.
 */
function keepForNextSignIn(userId: string): () => void {
  try {
    keepWaitingMemories(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
  return saveLastMomentsBackup();
}

/** For an account that is deleted. */
function forgetWhatWaits(userId?: string): void {
  deleteLocalMomentsBackup();
  upstairs.forgetLastPost?.();
  if (!userId) return;
  forgetWaitingMemories(userId);
  upstairs.forgetCalls?.(userId);
  void upstairs.forgetGiftOrders?.(userId);
}

/** The order matters: who still works for the session stops before the data goes. */
async function cleanUp(
  { force, preserveMoments }: CleanUpOptions,
  isOurs: () => boolean,
): Promise<void> {
  if (!force && apiClient.getToken()) return;
  const signal = getSessionSignal();
  const userId = getUserId();
  await pauseAndDrainContactMemorySync('session-ending');
  const isKept = preserveMoments !== false;
  if (isKept) await keepOldChats(userId);
  if (signal.aborted || userId !== getUserId() || !isOurs()) {
    throw new AbortedError('Account changed during session cleanup');
  }
  if (!isKept) forgetWhatWaits(userId);
  // Without an owner nobody could get it back.
  const saveAgain = isKept && userId ? keepForNextSignIn(userId) : undefined;

  abortSession();
  upstairs.forgetDraftPicture?.();
  removeStoredKeys();
  resetProfileLoaded();
  resetAll();
  upstairs.forgetBubbleStyles?.();
  clearAllHistory();
  saveAgain?.();
  resetMigrationFlag();
  resetMigration();
  upstairs.stopBackgroundMessages?.();
  upstairs.cancelBlockedFlows?.();
  upstairs.endGroupRounds?.();
  appEvents.emit(EVENTS.LOGOUT);
  await resetDatabase_INTERNAL({ keepsUnsent: isKept, userId });
}

const queueCleanUp = createQueue();

/**
 * Removes what the device holds of the account, but not its tokens. One clean-up waits for the
 * other: a sign-in in the middle of a sign-out finds the former account gone. It rejects before
 * anything is removed when `isOurs` no longer holds.
 */
export const clearSessionData = (
  options: CleanUpOptions = {},
  isOurs = () => true,
): Promise<void> => queueCleanUp(() => cleanUp(options, isOurs));
