import { useEffect } from 'react';
import { createChildController, EVENTS, getSessionSignal, listen } from '@/core/events';
import { getBindCidReadyEmitted, getContacts, store } from '@/core/state';
import { subscribeNetwork } from '@/platform/network';
import { arePreviewsPendingAtom } from './pendingPreviews';
import {
  bindConversations,
  createMissingBots,
  lacksConversation,
  mergeServerContacts,
} from './bindContacts';
import { fetchMissingPreviews, hasUnknownPreview } from './fetchMissingPreviews';

/** How often to try again while a chat has no conversation or no preview. */
const RETRY_INTERVAL_MS = 30_000;

const hasUnboundChat = (): boolean => getContacts().some(lacksConversation);

/**
 * Synchronizes the roles with the server whenever the contacts have been loaded: merges both lists,
 * binds each chat to its conversation, and fetches previews of the last messages. Returns a function
 * that stops this.
 */
export function startBindingContacts(): () => void {
  /** Aborted when the user signs out. The next job then creates a new controller. */
  let controller = createChildController(getSessionSignal());
  /** The last job in the queue. Undefined if no job is running. */
  let lastJob: Promise<void> | undefined;
  let areEmptyChatsChecked = false;

  async function bindChats(signal: AbortSignal): Promise<void> {
    await bindConversations(signal);
    if (signal.aborted) return;
    const areAllFilled = await fetchMissingPreviews(signal, !areEmptyChatsChecked);
    if (signal.aborted) return;
    if (areAllFilled) areEmptyChatsChecked = true;
    store.set(arePreviewsPendingAtom, false);
  }

  async function syncContacts(signal: AbortSignal): Promise<void> {
    // On a new device, the list of chats waits for the previews, so fetch them first.
    if (hasUnboundChat()) await bindChats(signal);
    if (!signal.aborted) await mergeServerContacts(signal);
    if (!signal.aborted) await createMissingBots(signal);
    if (!signal.aborted) await bindChats(signal);
  }

  /** Runs a job after those that are already in the queue. */
  function enqueue(job: (signal: AbortSignal) => Promise<void>): void {
    if (controller.signal.aborted) controller = createChildController(getSessionSignal());
    const { signal } = controller;
    const runAfter = async (previous: Promise<void> | undefined) => {
      await previous;
      if (!signal.aborted) await job(signal);
    };
    const running = runAfter(lastJob).finally(() => {
      if (lastJob === running) lastJob = undefined;
    });
    lastJob = running;
  }

  function retry(): void {
    const isComplete = !hasUnboundChat() && !getContacts().some(hasUnknownPreview);
    if (lastJob || !getBindCidReadyEmitted() || isComplete) return;
    enqueue(bindChats);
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
    listen(EVENTS.CONTACTS_INITIALIZED, () => {
      if (hasUnboundChat()) store.set(arePreviewsPendingAtom, true);
      enqueue(syncContacts);
    }),
    listen(EVENTS.LOGOUT, reset),
  ];
  return () => {
    reset();
    clearInterval(timer);
    subscriptions.forEach((unsubscribe) => unsubscribe());
  };
}

/** Call it once, in a component that mounts before the contacts are loaded. */
export function useBindContactCid(): void {
  useEffect(startBindingContacts, []);
}
