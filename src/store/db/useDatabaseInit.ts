import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Initializes the message database, and returns its status. Use this hook only once, and mount it
 * before the session check: the check emits the event that opens the database.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
