import { useEffect, useSyncExternalStore } from 'react';
import { globalMigration } from './GlobalMigration';

/**
 * Returns the progress of uploading the whole chat history, and functions to control it. The upload
 * runs only while a component uses this hook.
 */
export function useGlobalMigration() {
  const { state, isOnline } = useSyncExternalStore(
    globalMigration.subscribe,
    globalMigration.getSnapshot,
    globalMigration.getSnapshot,
  );
  useEffect(() => {
    const detach = globalMigration.attach();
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
    startMigration: globalMigration.startMigration,
    pause: globalMigration.pause,
    resume: globalMigration.resume,
    refreshState: globalMigration.refreshState,
  };
}
