import { useEffect, useState, useSyncExternalStore } from 'react';
import { apiClient } from '@/core/api';
import { EVENTS, listen } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { isMigrated } from './kvMigration';
import { getMigrationState } from './migrationState';
import { useGlobalMigration } from './useGlobalMigration';

function followBinding(onChange: () => void): () => void {
  const stops = [listen(EVENTS.BIND_CID_READY, onChange), listen(EVENTS.LOGOUT, onChange)];
  return () => stops.forEach((stop) => stop());
}

/** Starts the upload of the chat history as soon as it can begin, and answers how it stands. */
export function useMigrationManager() {
  const migration = useGlobalMigration();
  const { startMigration } = migration;
  const [isCopied, setIsCopied] = useState(isMigrated);
  const isBound = useSyncExternalStore(followBinding, getBindCidReadyEmitted);

  useEffect(() => {
    const stopListening = [
      listen(EVENTS.KV_MIGRATION_COMPLETED, () => setIsCopied(true)),
      listen(EVENTS.LOGOUT, () => setIsCopied(false)),
    ];
    return () => stopListening.forEach((stop) => stop());
  }, []);

  useEffect(() => {
    const isDone = getMigrationState().status === 'completed';
    if (isCopied && isBound && apiClient.getToken() && !isDone) startMigration();
  }, [isCopied, isBound, startMigration]);

  return migration;
}
