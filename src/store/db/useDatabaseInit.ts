import { useEffect, useState, useSyncExternalStore } from 'react';
import { DatabaseInitializer, type DatabaseStatus } from './DatabaseInitializer';

/** Mounted once, before the session is checked, so that it hears when the contacts are there. */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  return useSyncExternalStore(initializer.subscribe, initializer.getStatus);
}
