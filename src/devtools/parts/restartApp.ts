import { reloadAppAsync } from 'expo';
import { flushPendingWrites } from '@/core/state';

/** Restarts the app to apply settings that it reads only at startup. */
export function restartApp(reason: string): Promise<void> {
  flushPendingWrites();
  return reloadAppAsync(reason);
}
