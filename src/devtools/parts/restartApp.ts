import { reloadAppAsync } from 'expo';
import { flushPendingWrites } from '@/core/state';

/** What is read at the start only holds from then on. */
export function restartApp(reason: string): Promise<void> {
  flushPendingWrites();
  return reloadAppAsync(reason);
}
