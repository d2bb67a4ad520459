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
  /** Whether the chats of earlier app versions were copied into the database. */
  const [areLegacyChatsCopied, setAreLegacyChatsCopied] = useState(isMigrated);
  const hasConversations = useSyncExternalStore(subscribeToChatLinking, getBindCidReadyEmitted);

  useEffect(() => {
    const stopListening = [
      listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => setAreLegacyChatsCopied(true)),
      listenToEvent(EVENTS.LOGOUT, () => setAreLegacyChatsCopied(false)),
    ];
    return () => stopListening.forEach((stop) => stop());
  }, []);

  useEffect(() => {
    if (!areLegacyChatsCopied || !hasConversations) return;
    const isCompleted = getMigrationState().status === 'completed';
    // This effect also runs after each sign-in, because the sign-in changes `hasConversations`.
    const isSignedIn = Boolean(apiClient.getToken());
    if (isSignedIn && !isCompleted) startMigration();
  }, [areLegacyChatsCopied, hasConversations, startMigration]);

  return migration;
}
