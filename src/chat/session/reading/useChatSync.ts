import { useEffect } from 'react';
import { useIsConnected } from '@/platform/network';
import { SyncService } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { followServer } from './followServer';
import { syncPendingMessages } from '../sending/uploads';
import { showUploadStates } from '../sending/uploadStates';

const PASS_INTERVAL = 30_000;

/** Keeps an open chat in step with the server, and shows how far its uploads have come. */
export function useChatSync(chat: OpenChat, isLoaded: boolean): { isOnline: boolean } {
  const isOnline = useIsConnected();

  useEffect(
    () =>
      SyncService.addListener((syncStatus, chatId) => {
        if (chatId && chatId !== chat.chatId) return;
        chat.change({ syncStatus });
        if (syncStatus !== 'syncing') void showUploadStates(chat);
      }),
    [chat],
  );

  useEffect(() => {
    // Nothing stands in the queue of the database before the chat's newest messages.
    if (!isLoaded) return undefined;
    void showUploadStates(chat);
    if (!isOnline) return undefined;
    const sync = () => {
      void syncPendingMessages(chat);
      // A chat that was opened without a network has only what the device knows.
      void followServer(chat);
    };
    sync();
    const timer = setInterval(sync, PASS_INTERVAL);
    return () => clearInterval(timer);
  }, [chat, isLoaded, isOnline]);

  // What is said last in a chat that is left at once must not wait until it is opened again.
  useEffect(() => () => void syncPendingMessages(chat), [chat]);

  return { isOnline };
}
