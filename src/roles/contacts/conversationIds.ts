import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import {
  getBindCidReadyEmitted,
  getContacts,
  setBindCidReadyEmitted,
  setContacts,
} from '@/core/state';
import type { Contact } from '@/model';
import { batchImportMessages } from '@/store/sync';
import { BACKGROUND_REQUEST_OPTIONS } from './backgroundRequest';

/**
 * Whether this device does not know the id of the role's conversation yet. Every role on the server
 * has a conversation.
 */
export const lacksConversationId = ({ cid, serverId }: Contact): boolean => !cid && !!serverId;

/**
 * Fetches the ids of all conversations and stores them in the roles. Resolves to true if at least
 * one role has received an id. Rejects if the request fails.
 */
async function fetchConversationIds(signal: AbortSignal): Promise<boolean> {
  const { results } = await batchImportMessages(BACKGROUND_REQUEST_OPTIONS);
  if (signal.aborted) return false;
  const cids = new Map(results?.map(({ botId, cid }) => [botId, cid]));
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
 * Stores the id of each role's conversation in the role. Emits `BIND_CID_READY` after the first
 * attempt, even if it fails, and after each later attempt that finds an id. Never rejects.
 */
export async function storeConversationIds(signal: AbortSignal): Promise<void> {
  // The first attempt always emits `BIND_CID_READY`, even if it fails.
  const isFirstAttempt = !getBindCidReadyEmitted();
  if (!isFirstAttempt && !getContacts().some(lacksConversationId)) return;
  let hasNewConversationId = false;
  try {
    hasNewConversationId = await fetchConversationIds(signal);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to bind contact cid:', error);
  }
  if (signal.aborted || !(isFirstAttempt || hasNewConversationId)) return;
  setBindCidReadyEmitted(true);
  appEvents.emit(EVENTS.BIND_CID_READY);
}
