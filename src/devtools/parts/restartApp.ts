import { reloadAppAsync } from 'expo';
import { flushPendingWrites } from '@/core/state';

/** Restarts the app, so that it applies settings that are only read at the start. */
export function restartApp(reason: string): Promise<void> {
  flushPendingWrites();
  return reloadAppAsync(reason);
}
