import { useEffect, useState, useSyncExternalStore } from 'react';
import { apiClient } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { isMigrated } from './keyValueMigration';
import { getMigrationState } from './historyUploadState';
import { useGlobalMigration } from './useGlobalMigration';

/**
 * Calls `onChange` when the value of `getBindCidReadyEmitted` may have changed: after the ids of
 * the conversations were fetched, and when the user signs out.
 */
function subscribeToConversationIds(onChange: () => void): () => void {
  const stopListening = [
    listenToEvent(EVENTS.BIND_CID_READY, onChange),
    listenToEvent(EVENTS.LOGOUT, onChange),
  ];
  return () => stopListening.forEach((stop) => stop());
}

/** Returns whether the chats of earlier app versions were copied into the database. */
function useAreLegacyChatsCopied(): boolean {
  const [areCopied, setAreCopied] = useState(isMigrated);
  useEffect(() => {
    const stopListening = [
      listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => setAreCopied(true)),
      listenToEvent(EVENTS.LOGOUT, () => setAreCopied(false)),
    ];
    return () => stopListening.forEach((stop) => stop());
  }, []);
  return areCopied;
}

export type ChatHistoryUploadState = ReturnType<typeof useChatHistoryUpload>;

/**
 * Uploads the whole chat history while the component is mounted, and returns the progress. First
 * waits until the history is complete on this device, and until the ids of the chats' conversations
 * on the server are known.
 */
export function useChatHistoryUpload() {
  const migration = useGlobalMigration();
  const { startMigration } = migration;
  const areLegacyChatsCopied = useAreLegacyChatsCopied();
  const hasConversations = useSyncExternalStore(subscribeToConversationIds, getBindCidReadyEmitted);

  useEffect(() => {
    if (!areLegacyChatsCopied || !hasConversations) return;
    const isCompleted = getMigrationState().status === 'completed';
    // Without a signed-in user, do nothing. The next sign-in changes `hasConversations`, which runs
    // this effect again.
    const isSignedIn = Boolean(apiClient.getToken());
    if (isSignedIn && !isCompleted) startMigration();
  }, [areLegacyChatsCopied, hasConversations, startMigration]);

  return migration;
}
