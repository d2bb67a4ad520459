import { useEffect } from 'react';
import { EVENTS, listenToEvent } from '@/core/events';
import { atomStore, hasFirstCidFetchEnded, getContacts } from '@/core/state';
import { subscribeToConnectionChanges } from '@/platform/network';
import { areFirstChatPreviewsLoadingAtom } from './pendingPreviews';
import { fetchMissingConversationIds, shouldFetchConversationId } from './conversationIds';
import { fetchMissingMessagePreviews, isChatPreviewUnknown } from './fetchMissingMessagePreviews';
import { mergeRolesFromServer, uploadRolesMissingOnServer } from './mergeRolesFromServer';
import { createStepQueue } from './stepQueue';

/** Interval at which the app tries again to fetch missing conversation ids and previews. */
const RETRY_INTERVAL_MS = 30_000;

const isAnyConversationIdMissing = (): boolean => getContacts().some(shouldFetchConversationId);

/**
 * Syncs roles, conversation ids and message previews whenever the contacts have been loaded.
 * Returns a function that stops the sync.
 */
export function startRoleSync(): () => void {
  const queue = createStepQueue();
  /**
   * Whether the app has asked the server in this session for messages in empty chats. Another
   * device may have written messages there.
   */
  let areEmptyChatsChecked = false;

  /**
   * Fetches the missing ids of conversations. Then fetches the missing previews of last messages,
   * because these requests need the ids.
   */
  async function loadConversationIdsAndPreviews(signal: AbortSignal): Promise<void> {
    try {
      await fetchMissingConversationIds(signal);
      if (signal.aborted) return;
      const rechecksEmpty = !areEmptyChatsChecked;
      const areAllPreviewsKnown = await fetchMissingMessagePreviews(signal, { rechecksEmpty });
      if (areAllPreviewsKnown && !signal.aborted) areEmptyChatsChecked = true;
    } finally {
      // Show the new chats even if their previews could not be fetched.
      if (!signal.aborted) atomStore.set(areFirstChatPreviewsLoadingAtom, false);
    }
  }

  async function loadPreviewsOfNewChats(signal: AbortSignal): Promise<void> {
    if (isAnyConversationIdMissing()) await loadConversationIdsAndPreviews(signal);
  }

  /** Tries again to fetch the conversation ids and previews that are still missing. */
  function retry(): void {
    if (!hasFirstCidFetchEnded() || queue.isRunning()) return;
    const isPreviewMissing = getContacts().some(isChatPreviewUnknown);
    if (isPreviewMissing || isAnyConversationIdMissing()) {
      queue.add([loadConversationIdsAndPreviews]);
    }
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
      if (isAnyConversationIdMissing()) atomStore.set(areFirstChatPreviewsLoadingAtom, true);
      queue.add([
        // Load the previews first, because the list of chats hides new chats until their previews
        // are loaded.
        loadPreviewsOfNewChats,
        mergeRolesFromServer,
        // Upload new roles only after `mergeRolesFromServer`, which shows what the server already
        // has. Otherwise, the server could get the same role twice.
        uploadRolesMissingOnServer,
        // Run this step last, because the previous two steps may add roles that lack conversation
        // ids and previews.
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
 * Keeps the roles in sync with the server while the component is mounted. Call this hook once, in a
 * component that mounts before the contacts are loaded, because the sync starts when they are
 * loaded.
 */
export function useBindContactCid(): void {
  useEffect(startRoleSync, []);
}
