import { logger } from '@/core/diagnostics';
import {
  atomStore,
  contactsAtom,
  momentDraftAtom,
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
  RESET,
  STORAGE_KEYS,
  SyncStorage,
} from '@/core/state';
import { memoryListMapAtom } from '@/roles';

/**
 * The keys of the data to delete from the storage. If an atom holds a copy of the data in memory,
 * `reset` clears this copy.
 */
const ACCOUNT_DATA_TO_DELETE: [key: string, reset?: () => void][] = [
  [STORAGE_KEYS.MOMENTS, () => atomStore.set(momentsAtom, RESET)],
  [STORAGE_KEYS.CONTACTS, () => atomStore.set(contactsAtom, RESET)],
  [STORAGE_KEYS.MOMENTS_LAST_SEEN, () => atomStore.set(momentsLastSeenAtom, RESET)],
  [
    STORAGE_KEYS.MOMENTS_INTERACTION_LAST_SEEN,
    () => atomStore.set(momentsInteractionLastSeenAtom, RESET),
  ],
  [STORAGE_KEYS.MOMENTS_NOTIFICATIONS, () => atomStore.set(momentsNotificationsAtom, RESET)],
  [STORAGE_KEYS.MOMENT_DRAFT, () => atomStore.set(momentDraftAtom, RESET)],
  [STORAGE_KEYS.MEMORY_LIST_MAP, () => atomStore.set(memoryListMapAtom, RESET)],
  [STORAGE_KEYS.MEMORY_LIST_CACHE_AT],
  [STORAGE_KEYS.MEMORY_SYNC_PROGRESS],
];

/**
 * Deletes the account's roles (AI characters), their memories and the moments (posts) from the
 * device, except the moments if `keepsMoments` is set.
 */
export function deleteLocalData({ keepsMoments = false } = {}): void {
  for (const [key, reset] of ACCOUNT_DATA_TO_DELETE) {
    if (keepsMoments && key === STORAGE_KEYS.MOMENTS) continue;
    try {
      reset?.();
    } catch (error) {
      logger.warning(`Failed to parse and update atom for key: ${key}`, error);
    }
    SyncStorage.removeItem(key);
  }
}
