import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Opens the message database, and returns its status. Use this hook only once.
 *
 * If chats of earlier app versions must still be copied, the hook waits for the event
 * `CONTACTS_INITIALIZED`. If this event may have been emitted before the component mounted, the
 * component must emit `DATABASE_REINIT`.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
