import { createId } from '@/platform/ids';
import { SyncStorage } from '../state/syncStorage';

export const DEVICE_ID_KEY = 'x-zarp-device-id';

/** Returns the id of this installation. Signing out removes it, so the next user gets a new one. */
export function getUUID(): string {
  const stored = SyncStorage.getItem(DEVICE_ID_KEY);
  if (stored) return stored;
  const id = createId();
  SyncStorage.trySetItem(DEVICE_ID_KEY, id);
  return id;
}
