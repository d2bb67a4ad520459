import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import {
  hasFirstCidFetchEnded,
  getContacts,
  setFirstCidFetchEnded,
  setContacts,
} from '@/core/state';
import type { Contact } from '@/model';
import { batchImportMessages } from '@/store/sync';
import { AUTO_RETRIED_REQUEST_OPTIONS } from './autoRetriedRequest';

/*
 * `cid` is the id of a role's conversation, which is the server's copy of the chat. `serverId` is
 * the id of the role itself on the server.
 */

/**
 * Maps each role's server id to the id of its conversation (`cid`). The server creates missing
 * conversations.
 */
async function fetchAllCidsByServerId(): Promise<Map<string, string>> {
  // Despite its name, `batchImportMessages` sends no messages.
  const { results } = await batchImportMessages(AUTO_RETRIED_REQUEST_OPTIONS);
  return new Map(results?.map(({ botId, cid }) => [botId, cid]));
}

/**
 * Resolves to the `cid` of a new role. Never rejects: resolves to undefined if the request fails,
 * and `fetchMissingConversationIds` fetches the id later.
 */
export async function fetchCidByServerId(serverId?: string): Promise<string | undefined> {
  if (!serverId) return undefined;
  try {
    const cids = await fetchAllCidsByServerId();
    return cids.get(serverId);
  } catch (error) {
    logger.error('Failed to fetch cid for serverId:', error);
    return undefined;
  }
}

/** Whether the role is on the server, but this device does not know the id of its conversation. */
export const shouldFetchConversationId = ({ cid, serverId }: Contact): boolean =>
  !cid && !!serverId;

/** Stores the missing ids in the roles. Returns whether at least one role has received an id. */
function storeMissingConversationIds(cids: Map<string, string>): boolean {
  const addMissingId = (contact: Contact): Contact => {
    const cid = contact.cid || !contact.serverId ? undefined : cids.get(contact.serverId);
    return cid ? { ...contact, cid } : contact;
  };
  const contacts = getContacts();
  const updatedContacts = contacts.map(addMissingId);
  const hasNewId = updatedContacts.some((contact, index) => contact !== contacts[index]);
  if (hasNewId) setContacts(() => updatedContacts);
  return hasNewId;
}

/**
 * Fetches and stores missing conversation ids (`cid`). Never rejects.
 *
 * Emits `BIND_CID_READY` after the first attempt, even if it has failed, because uploads wait for
 * this event. Also emits the event when there are new ids. Listeners must expect roles without a
 * `cid`.
 */
export async function fetchMissingConversationIds(signal: AbortSignal): Promise<void> {
  const isFirstAttempt = !hasFirstCidFetchEnded();
  if (!isFirstAttempt && !getContacts().some(shouldFetchConversationId)) return;
  let hasNewId = false;
  try {
    const cids = await fetchAllCidsByServerId();
    if (signal.aborted) return;
    hasNewId = storeMissingConversationIds(cids);
  } catch (error) {
    if (signal.aborted) return;
    logger.error('Failed to bind contact cid:', error);
  }
  if (!isFirstAttempt && !hasNewId) return;
  setFirstCidFetchEnded(true);
  appEvents.emit(EVENTS.BIND_CID_READY);
}
