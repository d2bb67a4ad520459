import { useEffect, useSyncExternalStore } from 'react';
import { globalMigration } from './GlobalMigration';

/** The upload of the whole chat history, as it stands and to steer. It works while this is used. */
export function useGlobalMigration() {
  const { state, isOnline } = useSyncExternalStore(
    globalMigration.subscribe,
    globalMigration.getSnapshot,
    globalMigration.getSnapshot,
  );
  useEffect(() => globalMigration.attach(), []);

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
