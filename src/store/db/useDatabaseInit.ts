import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Initializes the message database, and returns its status. Use this hook only once. If the
 * contacts were loaded before the hook was mounted, emit `DATABASE_REINIT` afterwards, because the
 * hook has missed the event that opens the database.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
