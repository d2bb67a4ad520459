import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/**
 * Initializes the message database, and returns its status. Use this hook once, in a component that
 * mounts before the session check: the check emits an event for which the initialization waits.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
