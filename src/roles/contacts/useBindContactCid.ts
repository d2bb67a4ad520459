import { useEffect } from 'react';
import { createChildController, EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { getBindCidReadyEmitted, getContacts, store } from '@/core/state';
import { subscribeNetwork } from '@/platform/network';
import { arePreviewsPendingAtom } from './pendingPreviews';
import {
  createMissingBots,
  lacksConversationId,
  mergeServerContacts,
  storeConversationIds,
} from './bindContacts';
import { fetchMissingPreviews, hasUnknownPreview } from './fetchMissingPreviews';

/** Interval at which the app tries again to fetch missing conversation ids and previews. */
const RETRY_INTERVAL_MS = 30_000;

const hasChatWithoutConversationId = (): boolean => getContacts().some(lacksConversationId);

/**
 * Keeps the roles in sync with the server. Whenever the contacts have been loaded, merges them with
 * the server's roles, stores the id of each role's conversation, and fetches the previews of the
 * last messages. Returns a function that stops the sync.
 */
export function startRoleSync(): () => void {
  /** Aborted when the user signs out. The next job then creates a new controller. */
  let controller = createChildController(getSessionSignal());
  /** The last job in the queue. Undefined if no job is running. */
  let lastJob: Promise<void> | undefined;
  /**
   * Whether this session has already fetched empty previews again, in case another device has
   * written a message.
   */
  let areEmptyChatsChecked = false;

  /** Fetches the ids of the conversations, and then the previews, which need these ids. */
  async function loadConversationIdsAndPreviews(signal: AbortSignal): Promise<void> {
    await storeConversationIds(signal);
    if (signal.aborted) return;
    const areAllPreviewsKnown = await fetchMissingPreviews(signal, !areEmptyChatsChecked);
    if (signal.aborted) return;
    if (areAllPreviewsKnown) areEmptyChatsChecked = true;
    store.set(arePreviewsPendingAtom, false);
  }

  async function syncRoles(signal: AbortSignal): Promise<void> {
    // On a new device, the list of chats waits for the previews, so fetch them first.
    if (hasChatWithoutConversationId()) await loadConversationIdsAndPreviews(signal);
    if (!signal.aborted) await mergeServerContacts(signal);
    if (!signal.aborted) await createMissingBots(signal);
    if (!signal.aborted) await loadConversationIdsAndPreviews(signal);
  }

  /** Runs a job after all jobs that are already in the queue. */
  function enqueue(job: (signal: AbortSignal) => Promise<void>): void {
    if (controller.signal.aborted) controller = createChildController(getSessionSignal());
    const { signal } = controller;
    const runJobAfter = async (previous: Promise<void> | undefined) => {
      await previous;
      if (!signal.aborted) await job(signal);
    };
    const newJob = runJobAfter(lastJob).finally(() => {
      if (lastJob === newJob) lastJob = undefined;
    });
    lastJob = newJob;
  }

  /**
   * Fetches missing ids and previews. Does nothing while a job is running or before the first
   * attempt has ended.
   */
  function retry(): void {
    const isComplete = !hasChatWithoutConversationId() && !getContacts().some(hasUnknownPreview);
    if (lastJob || !getBindCidReadyEmitted() || isComplete) return;
    enqueue(loadConversationIdsAndPreviews);
  }

  function reset(): void {
    controller.abort();
    lastJob = undefined;
    areEmptyChatsChecked = false;
  }

  const timer = setInterval(retry, RETRY_INTERVAL_MS);
  const subscriptions = [
    subscribeNetwork((isConnected) => {
      if (isConnected) retry();
    }),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, () => {
      if (hasChatWithoutConversationId()) store.set(arePreviewsPendingAtom, true);
      enqueue(syncRoles);
    }),
    listenToEvent(EVENTS.LOGOUT, reset),
  ];
  return () => {
    reset();
    clearInterval(timer);
    subscriptions.forEach((unsubscribe) => unsubscribe());
  };
}

/** Call this hook once, in a component that mounts before the contacts are loaded. */
export function useBindContactCid(): void {
  useEffect(startRoleSync, []);
}
