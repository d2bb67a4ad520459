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

export type ChatHistoryUploadState = ReturnType<typeof useChatHistoryUpload>;

/**
 * Uploads the whole chat history of the signed-in user while the component is mounted, and returns
 * the progress. Each user's history is uploaded once.
 */
export function useChatHistoryUpload() {
  const upload = useGlobalMigration();
  useEffect(() => {
    startUploadIfReady();
    const stopListening = [
      listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, startUploadIfReady),
      listenToEvent(EVENTS.BIND_CID_READY, startUploadIfReady),
    ];
    return () => stopListening.forEach((stop) => stop());
  }, []);
  return upload;
}

/**
 * Starts or continues the upload, unless it is completed. Does nothing until the database has all
 * messages of earlier app versions, and the chats have the ids of their conversations on the
 * server.
 */
function startUploadIfReady(): void {
  const isSignedIn = Boolean(apiClient.getToken());
  const isReady = isSignedIn && isMigrated() && getBindCidReadyEmitted();
  const isCompleted = getMigrationState().status === 'completed';
  if (isReady && !isCompleted) historyUpload.startMigration();
}
