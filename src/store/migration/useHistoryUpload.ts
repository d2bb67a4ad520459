import { useEffect, useState, useSyncExternalStore } from 'react';
import { apiClient } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { isMigrated } from './kvMigration';
import { getMigrationState } from './migrationState';
import { useGlobalMigration } from './useGlobalMigration';

/**
 * Calls `onChange` when the chats are linked to their conversations on the server, and when the
 * user signs out.
 */
function subscribeToChatLinking(onChange: () => void): () => void {
  const stopListening = [
    listenToEvent(EVENTS.BIND_CID_READY, onChange),
    listenToEvent(EVENTS.LOGOUT, onChange),
  ];
  return () => stopListening.forEach((stop) => stop());
}

/** Uploads the whole chat history as soon as possible, and returns the progress. */
export function useHistoryUpload() {
  const migration = useGlobalMigration();
  const { startMigration } = migration;
  /** Whether the chats of earlier app versions are in the database. */
  const [hasLegacyChats, setHasLegacyChats] = useState(isMigrated);
  const hasConversations = useSyncExternalStore(subscribeToChatLinking, getBindCidReadyEmitted);

  useEffect(() => {
    const stopListening = [
      listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => setHasLegacyChats(true)),
      listenToEvent(EVENTS.LOGOUT, () => setHasLegacyChats(false)),
    ];
    return () => stopListening.forEach((stop) => stop());
  }, []);

  useEffect(() => {
    const isCompleted = getMigrationState().status === 'completed';
    const isSignedIn = Boolean(apiClient.getToken());
    if (hasLegacyChats && hasConversations && isSignedIn && !isCompleted) startMigration();
  }, [hasLegacyChats, hasConversations, startMigration]);

  return migration;
}
