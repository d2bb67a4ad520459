import { reloadAppAsync } from 'expo';
import { useSyncExternalStore } from 'react';
import { createTabLock } from '@/platform/tab-lock';

/*
 * Only one browser tab at a time can have the message database open. That tab holds this lock and
 * "owns the chats". Other tabs must not load, send or answer messages. On phones, the app always
 * holds the lock.
 */

const lock = createTabLock('ombrin-messages');

/** Thrown when another browser tab has the message database open. */
export class OpenElsewhereError extends Error {
  override readonly name = 'OpenElsewhereError';

  constructor() {
    super('The message database is open in another tab');
  }
}

/** Rejects with `OpenElsewhereError` if another tab holds the lock. */
export async function acquireTabLock(): Promise<void> {
  const hasLock = await lock.acquire();
  if (!hasLock) throw new OpenElsewhereError();
}

/**
 * Calls the listener when another tab takes the lock. Returns a function that removes the listener.
 */
export const takeOverTabLock = (): Promise<void> => lock.takeOver();

/** Calls the listener when another tab takes the lock. Returns a function that removes it. */
export const onTabLockLost = (listener: () => void): (() => void) =>
  lock.subscribe(() => {
    if (!lock.isHeld()) listener();
  });

/** Whether this tab holds the lock, so that it may work with the chats. */
export const ownsChats = (): boolean => lock.isHeld();

export const useOwnsChats = (): boolean => useSyncExternalStore(lock.subscribe, ownsChats);

/**
 * Moves the chats from another tab to this one. Reloads the page, because its data may be outdated.
 */
export async function takeOverDatabase(): Promise<void> {
  await lock.takeOver();
  await reloadAppAsync('The chats move to this tab');
}
