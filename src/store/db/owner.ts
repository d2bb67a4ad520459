import { reportError } from '@/core/diagnostics';
import { durableStore } from '@/platform/durable-storage';

/*
 * Whose messages the database holds. After a crash the key-value store may still name the user
 * before, or none at all.
 */

const KEY = 'messages_owner';

/** Without an answer the user who is signed in counts as the owner. */
export const readOwner = (): Promise<string | null> =>
  durableStore.get(KEY).catch((error: unknown) => {
    reportError(error, { module: 'database', operation: 'readOwner' });
    return null;
  });

export const writeOwner = (userId: string): Promise<void> =>
  durableStore.set(KEY, userId).catch((error: unknown) => {
    reportError(error, { module: 'database', operation: 'writeOwner' });
  });

/** For a database that is empty. */
export const forgetOwner = (): Promise<void> =>
  durableStore.remove(KEY).catch((error: unknown) => {
    reportError(error, { module: 'database', operation: 'forgetOwner' });
  });
