import { useEffect, useSyncExternalStore } from 'react';
import { apiClient } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { isMigrated } from './keyValueMigration';
import { getMigrationState } from './historyUploadState';
import { useGlobalMigration } from './useGlobalMigration';

/**
 * Calls `onChange` when the app has fetched the server's ids of the chats, and when the user signs
 * out. Returns a function that ends the subscription.
 */
function subscribeToConversationIds(onChange: () => void): () => void {
  const stopListening = [
    listenToEvent(EVENTS.BIND_CID_READY, onChange),
    listenToEvent(EVENTS.LOGOUT, onChange),
  ];
  return () => stopListening.forEach((stop) => stop());
}

/**
 * Calls `onChange` when the chats of earlier app versions were copied into the database, and when
 * the user signs out. Returns a function that ends the subscription.
 */
function subscribeToLegacyChatCopying(onChange: () => void): () => void {
  const stopListening = [
    listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, onChange),
    listenToEvent(EVENTS.LOGOUT, onChange),
  ];
  return () => stopListening.forEach((stop) => stop());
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
  const areLegacyChatsCopied = useSyncExternalStore(subscribeToLegacyChatCopying, isMigrated);
  const hasConversations = useSyncExternalStore(subscribeToConversationIds, getBindCidReadyEmitted);

  useEffect(() => {
    if (!areLegacyChatsCopied || !hasConversations) return;
    const isCompleted = getMigrationState().status === 'completed';
    // Do nothing if no user is signed in. The next sign-in fetches the conversations, which runs
    // this effect again.
    const isSignedIn = Boolean(apiClient.getToken());
    if (isSignedIn && !isCompleted) startMigration();
  }, [areLegacyChatsCopied, hasConversations, startMigration]);

  return migration;
}
