import { reloadAppAsync } from 'expo';
import { useSyncExternalStore } from 'react';
import { createTabLock } from '@/platform/tab-lock';

/*
 * Only one browser tab at a time can have the message database open. That tab holds this lock and
 * "owns the chats". Other tabs must not load, send or answer messages. On phones, the app always
 * holds the lock.
 */

const browserTabLock = createTabLock('ombrin-messages');

/** Thrown when another browser tab has the message database open. */
export class DatabaseInOtherTabError extends Error {
  override readonly name = 'DatabaseInOtherTabError';

  constructor() {
    super('The message database is open in another tab');
  }
}

/**
 * Gives this browser tab exclusive access to the chats. Rejects with a `DatabaseInOtherTabError` if
 * another tab already has it.
 */
export async function acquireBrowserTabLock(): Promise<void> {
  const hasLock = await browserTabLock.acquire();
  if (!hasLock) throw new DatabaseInOtherTabError();
}

/**
 * Gives this browser tab exclusive access to the chats, even if another tab has it. Needed before
 * the database is deleted.
 */
export const takeOverBrowserTabLock = (): Promise<void> => browserTabLock.takeOver();

/**
 * Calls the listener when another tab takes the lock. Returns a function that removes the listener.
 */
export const onBrowserTabLockLost = (listener: () => void): (() => void) =>
  browserTabLock.subscribe(() => {
    if (!browserTabLock.isHeld()) listener();
  });

/** Whether this tab holds the lock, so that it may work with the chats. */
export const hasBrowserTabLock = (): boolean => browserTabLock.isHeld();

export const useHasBrowserTabLock = (): boolean =>
  useSyncExternalStore(browserTabLock.subscribe, hasBrowserTabLock);

/**
 * Lets this browser tab use the chats, which only one tab at a time can do. Reloads the page,
 * because its data may be outdated.
 */
export async function takeDatabaseLockAndReloadPage(): Promise<void> {
  await browserTabLock.takeOver();
  await reloadAppAsync('The chats move to this tab');
}
