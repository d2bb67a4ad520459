import { useEffect, useSyncExternalStore } from 'react';
import { apiClient } from '@/core/api';
import { EVENTS, listenToEvent, onMessageDatabaseReady } from '@/core/events';
import { hasFirstCidFetchEnded } from '@/core/state';
import { historyUpload } from './HistoryUpload';
import { getMigrationState } from './historyUploadState';
import { isMigrated as areLegacyChatsCopied } from './legacyCopyState';

/**
 * Returns the progress of uploading the whole chat history, and functions to control the upload. In
 * names such as `startMigration`, "migration" means this upload. The upload runs only while a
 * component uses this hook.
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

export type ChatHistoryUploadState = ReturnType<typeof useGlobalMigration>;

/**
 * Uploads the whole chat history of the signed-in user while the component is mounted, and returns
 * the progress. Each user's history is uploaded once.
 */
export function useChatHistoryUpload(): ChatHistoryUploadState {
  const upload = useGlobalMigration();
  useEffect(() => {
    startUploadIfReady();
    const stopListening = [
      onMessageDatabaseReady(startUploadIfReady),
      listenToEvent(EVENTS.BIND_CID_READY, startUploadIfReady),
    ];
    return () => stopListening.forEach((stop) => stop());
  }, []);
  return upload;
}

/**
 * Starts the upload, or continues it after a restart of the app. Does nothing if the upload is
 * completed. Also does nothing before the messages of earlier app versions are in the database, and
 * before the app has tried to fetch the ids of the conversations on the server.
 */
function startUploadIfReady(): void {
  const isSignedIn = Boolean(apiClient.getToken());
  const isReady = isSignedIn && areLegacyChatsCopied() && hasFirstCidFetchEnded();
  const isCompleted = getMigrationState().status === 'completed';
  if (isReady && !isCompleted) historyUpload.startMigration();
}
