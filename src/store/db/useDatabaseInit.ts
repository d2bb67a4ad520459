import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Opens the message database, and returns its status. Use this hook only once.
 *
 * If chats of earlier app versions must still be copied, the hook opens the database only after the
 * event `CONTACTS_INITIALIZED`. If the component mounts later, the hook misses this event, so the
 * component must emit `DATABASE_REINIT` instead.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
