import { createId } from '@/platform/ids';
import { SyncStorage } from '../state/syncStorage';

export const DEVICE_ID_KEY = 'x-zarp-device-id';

/** The installation's own id. A sign-out removes it, so the next user gets another. */
export function getUUID(): string {
  const stored = SyncStorage.getItem(DEVICE_ID_KEY);
  if (stored) return stored;
  const id = createId();
  SyncStorage.note(DEVICE_ID_KEY, id);
  return id;
}
