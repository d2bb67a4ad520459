import { useEffect, useSyncExternalStore } from 'react';
import { historyUpload } from './HistoryUpload';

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
    const detach = historyUpload.attach();
    return detach;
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
