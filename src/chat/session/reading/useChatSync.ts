import { useEffect } from 'react';
import { useIsConnected } from '@/platform/network';
import { SyncService } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { fetchMissingMessages } from './fetchMissingMessages';
import { syncPendingMessages } from '../sending/syncPendingMessages';
import { showUploadStatesFromDatabase } from '../sending/uploadStates';

const SYNC_INTERVAL_MS = 30_000;

/** Keeps an open chat in sync with the server, and shows the upload state of its messages. */
export function useChatSync(chat: ChatController, isLoaded: boolean): void {
  const isOnline = useIsConnected();

  useEffect(
    () =>
      SyncService.addListener((syncStatus, chatId) => {
        if (chatId !== chat.chatId) return;
        chat.change({ syncStatus });
        const isUploadOver = syncStatus !== 'syncing';
        if (isLoaded && isUploadOver) void showUploadStatesFromDatabase(chat);
      }),
    [chat, isLoaded],
  );

  useEffect(() => {
    // Do nothing until the newest messages are loaded. The steps below would keep the database busy
    // while the user waits for these messages.
    if (!isLoaded) return undefined;
    void showUploadStatesFromDatabase(chat);
    if (!isOnline) return undefined;
    const sync = () => {
      void syncPendingMessages(chat);
      // The chat may have been opened offline, with only the messages on this device. Now the
      // device is online, so fetch the missing messages. Once all are fetched, this does nothing.
      void fetchMissingMessages(chat);
    };
    sync();
    const timer = setInterval(sync, SYNC_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [chat, isLoaded, isOnline]);

  // When the chat closes, upload its unsent messages immediately. Otherwise they would wait until
  // the chat is next opened.
  useEffect(() => () => void syncPendingMessages(chat), [chat]);
}
