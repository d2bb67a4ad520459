import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { AUTO_RETRIED_REQUEST_OPTIONS } from '../contacts/autoRetriedRequest';
import { getDeletedMemoryIds } from './deletedMemories';
import { isContactMemorySyncPaused } from './memorySyncPause';
import type { MemoryChanges } from './sendMemoryChangesInOrder';
import { sendMemoryChanges } from './sendMemoryChanges';
import { getRoleMemories } from './storeRoleMemories';
import { getMemorySyncProgress } from './syncProgress';

/**
 * How far a memory has been sent to the server:
 * - `new`: not sent yet
 * - `unconfirmed`: the latest text is being sent, or the request has failed
 * - `settled`: the server has accepted or refused the latest text
 * - `withoutClientId`: stored by an old version of the app, without the id that requests need
 */
type MemorySendState = 'new' | 'unconfirmed' | 'settled' | 'withoutClientId';

function getSendState(memory: MemoryItem): MemorySendState {
  if (!memory.clientMemoryId) return 'withoutClientId';
  if (memory.pendingUpdate) return 'unconfirmed';
  return memory.id || memory.syncFailedReason ? 'settled' : 'new';
}

/** Whether the latest text of the memory is not on the server yet. */
export function isUnsentMemory(memory: MemoryItem): boolean {
  const state = getSendState(memory);
  return state === 'new' || state === 'unconfirmed';
}

/** Returns the changes of a role's memories that have not been sent to the server yet. */
function getUnsentChanges(role: Contact): MemoryChanges {
  const { cid = '' } = role;
  // Until the first upload of all memories is done, leave out memories that were never sent,
  // because that upload includes them.
  const isUploadDone = getMemorySyncProgress().status === 'done';
  const unsent = getRoleMemories(role).filter((memory) =>
    isUploadDone ? isUnsentMemory(memory) : getSendState(memory) === 'unconfirmed',
  );
  return {
    newMemories: unsent.filter(({ id }) => !id),
    updatedMemories: unsent.filter(({ id }) => id),
    deletedMemories: getDeletedMemoryIds(cid).map((clientMemoryId) => ({
      clientMemoryId,
      content: '',
    })),
  };
}

/**
 * Whether the role has memories to send. Without a conversation on the server, memories cannot be
 * sent yet.
 */
const hasUnsentMemories = (role: Contact): boolean =>
  !!role.cid &&
  !!role.serverId &&
  Object.values(getUnsentChanges(role)).some(({ length }) => length > 0);

export const hasAnyUnsentMemories = (): boolean => getContacts().some(hasUnsentMemories);

interface SendMemoriesOptions {
  /** Whether to send the changes even while the background sync is paused. */
  ignoresPause?: boolean;
}

/**
 * Sends all unsent changes of a role's memories. Resolves to whether there were changes to send.
 * Failed changes stay unsent.
 */
export async function sendUnsentMemories(
  role: Contact,
  { ignoresPause = false }: SendMemoriesOptions = {},
): Promise<boolean> {
  const isPaused = isContactMemorySyncPaused() && !ignoresPause;
  if (isPaused || !hasUnsentMemories(role)) return false;
  await sendMemoryChanges(role.id, getUnsentChanges, AUTO_RETRIED_REQUEST_OPTIONS);
  return true;
}

/** Sends the unsent memories of one role after another, until `shouldStop` returns true. */
export async function sendAllUnsentMemories(
  shouldStop: () => boolean,
  options?: SendMemoriesOptions,
): Promise<void> {
  for (const role of getContacts()) {
    if (shouldStop()) return;
    await sendUnsentMemories(role, options);
  }
}

/**
 * Sends all unsent memories before a sign-out, while the background sync is paused. Stops if
 * another account has signed in.
 */
export const sendMemoriesBeforeSignOut = (isSameAccount: () => boolean): Promise<void> =>
  sendAllUnsentMemories(() => !isSameAccount(), { ignoresPause: true });
