import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Initializes the message database, and returns its status. Mount this once, before the session check,
 * to receive the event that the contacts are loaded.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
