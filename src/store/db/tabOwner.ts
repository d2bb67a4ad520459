import { reloadAppAsync } from 'expo';
import { useSyncExternalStore } from 'react';
import { createTabLock } from '@/platform/tab-lock';

const lock = createTabLock('ombrin-messages');

/** The chats are open in another tab of this browser, and only one can have them. */
export class OpenElsewhereError extends Error {
  override readonly name = 'OpenElsewhereError';

  constructor() {
    super('The message database is open in another tab');
  }
}

export async function requireTab(): Promise<void> {
  if (!(await lock.acquire())) throw new OpenElsewhereError();
}

/** Takes the chats from another tab, for the end of a session, which ends in every tab. */
export const claimTab = (): Promise<void> => lock.takeOver();

/** Calls the listener when another tab takes the chats over. */
export const onTakenOver = (listener: () => void): (() => void) =>
  lock.subscribe(() => {
    if (!lock.isHeld()) listener();
  });

/** Whether this tab has the chats. Without them it does no work for any. */
export const ownsChats = (): boolean => lock.isHeld();

export const useOwnsChats = (): boolean => useSyncExternalStore(lock.subscribe, ownsChats);

/**
 * Brings the chats to this tab. It starts afresh, because what it read at its start may have
 * changed in the other one since.
 */
export async function takeOverDatabase(): Promise<void> {
  await lock.takeOver();
  await reloadAppAsync('The chats move to this tab');
}
