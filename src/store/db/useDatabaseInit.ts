import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Initializes the message database, and returns its status. Use this hook only once. The database
 * may have to wait for the event `CONTACTS_INITIALIZED`. If the hook is mounted too late for this
 * event, emit `DATABASE_REINIT` instead.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
