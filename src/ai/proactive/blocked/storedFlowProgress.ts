import { readStoredJson, SyncStorage } from '@/core/state';
import type { BlockedFlowProgress } from './blockedFlow';

/*
 * The stored progress of "flows", the series of messages that blocked roles write. If the app is
 * closed during a flow, the progress stays stored. When the user next blocks the role, the new flow
 * continues from there.
 */

const STORAGE_KEY_PREFIX = 'blocked_flow:';

export function saveFlow(
  contactId: string,
  attempts: number,
  startedAt: number,
  maxAttempts: number,
): void {
  const progress: BlockedFlowProgress = { attempts, startedAt, maxAttempts };
  SyncStorage.trySetItem(STORAGE_KEY_PREFIX + contactId, JSON.stringify(progress));
}

export const loadFlow = (contactId: string): BlockedFlowProgress | null =>
  readStoredJson<BlockedFlowProgress | null>(STORAGE_KEY_PREFIX + contactId, null);

export const clearFlow = (contactId: string): void =>
  SyncStorage.removeItem(STORAGE_KEY_PREFIX + contactId);

export const clearAllFlows = (): void =>
  SyncStorage.getAllKeys()
    .filter((key) => key.startsWith(STORAGE_KEY_PREFIX))
    .forEach(SyncStorage.removeItem);
