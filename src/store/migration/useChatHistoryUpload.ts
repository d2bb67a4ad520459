import { useEffect, useSyncExternalStore } from 'react';
import { apiClient } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { historyUpload } from './HistoryUpload';
import { getMigrationState } from './historyUploadState';
import { isMigrated } from './keyValueMigration';

/**
 * Returns the progress of uploading the whole chat history, and functions to control it. The upload
 * runs only while a component uses this hook.
 */
export function useGlobalMigration() {
  const { state, isOnline } = useSyncExternalStore(
    historyUpload.subscribe,
    historyUpload.getSnapshot,
    historyUpload.getSnapshot,
  );
  useEffect(() => {
    const stopUpload = historyUpload.attach();
    return stopUpload;
  }, []);

  const { status, currentChatId, currentOffset, chatProgress } = state;
  return {
    state,
    isOnline,
    status,
    currentChatId,
    currentOffset,
    progress: {
      completedChats: state.completedChatIds.length,
      pendingChats: state.pendingChatIds.length,
      failedChats: state.failedChatIds.length,
      currentChatProgress: (currentChatId && chatProgress[currentChatId]) || null,
    },
    startMigration: historyUpload.startMigration,
    pause: historyUpload.pause,
    resume: historyUpload.resume,
    refreshState: historyUpload.refreshState,
  };
}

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
 * Calls `onChange` once the chats of earlier app versions have been copied into the database, and
 * when the user signs out. Returns a function that ends the subscription.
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
  const upload = useGlobalMigration();
  const startUpload = upload.startMigration;
  const areLegacyChatsCopied = useSyncExternalStore(subscribeToLegacyChatCopying, isMigrated);
  const hasConversations = useSyncExternalStore(subscribeToConversationIds, getBindCidReadyEmitted);

  useEffect(() => {
    if (!areLegacyChatsCopied || !hasConversations) return;
    const isCompleted = getMigrationState().status === 'completed';
    // Each sign-in fetches the conversations, which changes `hasConversations` and runs this effect
    // again. So it is enough to check here whether a user is signed in.
    const isSignedIn = Boolean(apiClient.getToken());
    if (isSignedIn && !isCompleted) startUpload();
  }, [areLegacyChatsCopied, hasConversations, startUpload]);

  return upload;
}
