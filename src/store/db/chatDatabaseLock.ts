import { reloadAppAsync } from 'expo';
import { useSyncExternalStore } from 'react';
import { createLockBetweenBrowserTabs } from '@/platform/tab-lock';

/*
 * Only one browser tab at a time can have the message database open. That tab holds this lock and
 * "owns the chats". Other tabs must not load, send or answer messages. On phones, the app always
 * holds the lock.
 */

const chatDatabaseLock = createLockBetweenBrowserTabs('ombrin-messages');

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
export async function acquireChatDatabaseLock(): Promise<void> {
  const hasLock = await chatDatabaseLock.acquire();
  if (!hasLock) throw new DatabaseInOtherTabError();
}

/**
 * Takes the lock, even from another tab, so that the database can be deleted. To use the chats in
 * this tab, call `takeDatabaseLockAndReloadPage` instead, because the tab's data may be outdated.
 */
export const takeOverLockToDeleteDatabase = (): Promise<void> => chatDatabaseLock.takeOver();

/**
 * Calls the listener when another tab takes the lock. Returns a function that removes the listener.
 */
export const onChatDatabaseLockLost = (listener: () => void): (() => void) =>
  chatDatabaseLock.subscribe(() => {
    if (!chatDatabaseLock.isHeld()) listener();
  });

/** Whether this tab holds the lock. Only the tab with the lock may use the chats. */
export const hasChatDatabaseLock = (): boolean => chatDatabaseLock.isHeld();

export const useHasChatDatabaseLock = (): boolean =>
  useSyncExternalStore(chatDatabaseLock.subscribe, hasChatDatabaseLock);

/**
 * Moves the lock to this browser tab, so that the user can continue here. Reloads the page, because
 * its data may be outdated.
 */
export async function takeDatabaseLockAndReloadPage(): Promise<void> {
  await chatDatabaseLock.takeOver();
  await reloadAppAsync('The chats move to this tab');
}
