import { logger } from '@/core/diagnostics';
import {
  contactsAtom,
  momentDraftAtom,
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
  RESET,
  STORAGE_KEYS,
  store,
  SyncStorage,
} from '@/core/state';
import { memoryListMapAtom } from '@/roles';

/** What is known under a key, and how its atom is emptied where it has one. */
const LOCAL_DATA: [key: string, reset?: () => void][] = [
  [STORAGE_KEYS.MOMENTS, () => store.set(momentsAtom, RESET)],
  [STORAGE_KEYS.CONTACTS, () => store.set(contactsAtom, RESET)],
  [STORAGE_KEYS.MOMENTS_LAST_SEEN, () => store.set(momentsLastSeenAtom, RESET)],
  [
    STORAGE_KEYS.MOMENTS_INTERACTION_LAST_SEEN,
    () => store.set(momentsInteractionLastSeenAtom, RESET),
  ],
  [STORAGE_KEYS.MOMENTS_NOTIFICATIONS, () => store.set(momentsNotificationsAtom, RESET)],
  [STORAGE_KEYS.MOMENT_DRAFT, () => store.set(momentDraftAtom, RESET)],
  [STORAGE_KEYS.MEMORY_LIST_MAP, () => store.set(memoryListMapAtom, RESET)],
  [STORAGE_KEYS.MEMORY_LIST_CACHE_AT],
  [STORAGE_KEYS.MEMORY_SYNC_PROGRESS],
];

/** Takes the account's roles, moments and memories from the device, but for the keys that stay. */
export function deleteLocalData(kept: string[] = []): void {
  for (const [key, reset] of LOCAL_DATA) {
    if (kept.includes(key)) continue;
    try {
      reset?.();
    } catch (error) {
      logger.warning(`Failed to parse and update atom for key: ${key}`, error);
    }
    SyncStorage.removeItem(key);
  }
}
