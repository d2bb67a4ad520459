import { useEffect, useState } from 'react';
import { useAtomValue } from '@/core/state';
import type { KVMigrationProgress } from '../migration/legacyCopyState';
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
 * Opens the message database. Use this hook only once. If the calling component mounts after the
 * event `CONTACTS_INITIALIZED`, the component must emit `DATABASE_REINIT`. Otherwise, the database
 * may stay closed.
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
