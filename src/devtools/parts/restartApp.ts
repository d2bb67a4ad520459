import { reloadAppAsync } from 'expo';
import { writeWaiting } from '@/core/state';

/** What is read at the start only holds from then on. */
export function restartApp(reason: string): Promise<void> {
  writeWaiting();
  return reloadAppAsync(reason);
}
