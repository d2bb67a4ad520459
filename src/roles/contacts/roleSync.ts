import { useEffect } from 'react';
import { EVENTS, listenToEvent } from '@/core/events';
import { atomStore, getBindCidReadyEmitted, getContacts } from '@/core/state';
import { subscribeToConnectionChanges } from '@/platform/network';
import { areChatPreviewsPendingAtom } from './pendingPreviews';
import { fetchAndStoreConversationIds, shouldFetchConversationId } from './conversationIds';
import { fetchMissingMessagePreviews, isChatPreviewUnknown } from './fetchMissingMessagePreviews';
import { mergeRolesFromServer, uploadRolesMissingOnServer } from './mergeRolesFromServer';
import { createAbortableTaskQueue } from './stepQueue';

/** Interval at which the app tries again to fetch missing conversation ids and previews. */
const RETRY_INTERVAL_MS = 30_000;

const hasChatWithoutConversationId = (): boolean => getContacts().some(shouldFetchConversationId);

/**
 * Keeps the roles in sync with the server. Whenever the contacts have been loaded, merges them with
 * the server's roles, stores the id of each role's conversation, and fetches the previews of the
 * last messages. Returns a function that stops the sync.
 */
export function startRoleSync(): () => void {
  const queue = createAbortableTaskQueue();
  /**
   * Whether the app has checked in this session that empty chats are still empty. Another device
   * may have written messages there.
   */
  let areEmptyChatsChecked = false;

  /**
   * Fetches the missing ids of conversations. Then fetches the missing previews of last messages,
   * because these requests need the ids.
   */
  async function loadConversationIdsAndPreviews(signal: AbortSignal): Promise<void> {
    await fetchAndStoreConversationIds(signal);
    if (signal.aborted) return;
    const areAllPreviewsKnown = await fetchMissingMessagePreviews(signal, {
      rechecksEmpty: !areEmptyChatsChecked,
    });
    if (signal.aborted) return;
    if (areAllPreviewsKnown) areEmptyChatsChecked = true;
    // Show the new chats even if their previews could not be fetched.
    atomStore.set(areChatPreviewsPendingAtom, false);
  }

  async function loadPreviewsOnNewDevice(signal: AbortSignal): Promise<void> {
    if (hasChatWithoutConversationId()) await loadConversationIdsAndPreviews(signal);
  }

  /**
   * Fetches conversation ids and previews that are still missing after the sync at the start of the
   * app.
   */
  function retry(): void {
    const isComplete = !hasChatWithoutConversationId() && !getContacts().some(isChatPreviewUnknown);
    if (queue.isRunning() || !getBindCidReadyEmitted() || isComplete) return;
    queue.add([loadConversationIdsAndPreviews]);
  }

  function reset(): void {
    queue.reset();
    areEmptyChatsChecked = false;
  }

  const timer = setInterval(retry, RETRY_INTERVAL_MS);
  const subscriptions = [
    subscribeToConnectionChanges((isConnected) => {
      if (isConnected) retry();
    }),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, () => {
      if (hasChatWithoutConversationId()) atomStore.set(areChatPreviewsPendingAtom, true);
      queue.add([
        // Begin with the previews, because the list of chats hides new chats until they are loaded.
        loadPreviewsOnNewDevice,
        mergeRolesFromServer,
        // Create roles only after the merge, which shows whether the server already has them.
        uploadRolesMissingOnServer,
        // Run this step last, because the two steps before may add roles that lack conversation ids
        // and previews.
        loadConversationIdsAndPreviews,
      ]);
    }),
    listenToEvent(EVENTS.LOGOUT, reset),
  ];
  return () => {
    reset();
    clearInterval(timer);
    subscriptions.forEach((unsubscribe) => unsubscribe());
  };
}

/**
 * Keeps the roles and the ids of their conversations (`cid`) in sync with the server. Call this
 * hook once, in a component that mounts before the contacts are loaded.
 */
export function useBindContactCid(): void {
  useEffect(startRoleSync, []);
}
