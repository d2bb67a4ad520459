import { useEffect, useState } from 'react';
import { useAtomValue } from '@/core/state';
import type { KVMigrationProgress } from '../migration/keyValueMigration';
import { DatabaseInitializer } from './DatabaseInitializer';

export interface DatabaseStatus {
  isInitialized: boolean;
  /** Whether the chats of earlier app versions are being copied into the database. */
  isMigrating: boolean;
  migrationProgress: KVMigrationProgress | null;
  /** Why the last attempt to open the database failed. */
  error: Error | null;
}

/**
 * Opens the message database, and returns its status. Use this hook only once.
 *
 * If chats of earlier app versions must still be copied, the database opens only at the event
 * `CONTACTS_INITIALIZED`. If this event was emitted before the component mounted, the component
 * must emit `DATABASE_REINIT`.
 */
export function useDatabaseInit(): DatabaseStatus {
  const [initializer] = useState(() => new DatabaseInitializer());
  useEffect(() => initializer.start(), [initializer]);
  const state = useAtomValue(initializer.stateAtom);
  const migrationProgress = state.kind === 'open' ? state.migrationProgress : null;
  return {
    isInitialized: state.kind === 'open',
    isMigrating: migrationProgress?.status === 'running',
    migrationProgress,
    error: state.kind === 'failed' ? state.error : null,
  };
}
