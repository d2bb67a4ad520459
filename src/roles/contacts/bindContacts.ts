import { QUIETLY } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import {
  getBindCidReadyEmitted,
  getContacts,
  setBindCidReadyEmitted,
  setContacts,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { batchImportMessages } from '@/store/sync';
import { IN_THE_BACKGROUND } from './backgroundRequest';
import { createContact } from './botApi';
import { convertContactToServer } from './convertToServer';
import { mergeContactsWithRemotePriority } from './mergeContacts';
import { getAllRemoteContacts } from './serverContacts';

/** The server has yet to hear of this role, so that its silence does not mean a deletion. */
const isNewToServer = ({ id, cid, serverId }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !cid && !serverId;

async function takeServerContacts(signal: AbortSignal, failure: string): Promise<void> {
  const known = new Set(getContacts().map(({ id }) => id));
  // The list may be older than a role that was added while it was read.
  const isMissed = (contact: Contact) => isNewToServer(contact) || !known.has(contact.id);
  try {
    const remote = await getAllRemoteContacts(true, QUIETLY);
    if (signal.aborted || remote.length === 0) return;
    const local = getContacts();
    const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
    const named = new Set([...remote, ...merged].map(({ id }) => id));
    const missed = local.filter((contact) => isMissed(contact) && !named.has(contact.id));
    setContacts(() => [...merged, ...missed]);
  } catch (error) {
    if (!signal.aborted) logger.error(failure, error);
  }
}

export const mergeServerContacts = (signal: AbortSignal): Promise<void> =>
  takeServerContacts(signal, 'Failed to get remote contacts:');

/** What fails here is tried again when the contacts are next read. */
export async function createMissingBots(signal: AbortSignal): Promise<void> {
  const missing = getContacts().filter(isNewToServer);
  if (missing.length === 0) return;
  await Promise.allSettled(
    missing.map((contact) => {
      logger.log('create contact', contact.id);
      return createContact(convertContactToServer(contact), QUIETLY);
    }),
  );
  if (!signal.aborted) await takeServerContacts(signal, 'Failed to create contacts:');
}

/** The server has a conversation for it, which this device has yet to learn. */
export const lacksConversation = ({ cid, serverId }: Contact): boolean => !cid && !!serverId;

/** Takes the conversations over. Answers whether a chat was bound by that. */
async function takeConversations(signal: AbortSignal): Promise<boolean> {
  const { results } = await batchImportMessages(IN_THE_BACKGROUND);
  if (signal.aborted) return false;
  const cids = new Map(results?.map(({ botId, cid }) => [botId, cid]));
  const isAnswered = (contact: Contact) =>
    lacksConversation(contact) && cids.has(contact.serverId!);
  if (!getContacts().some(isAnswered)) return false;
  setContacts((contacts) =>
    contacts.map((contact) =>
      isAnswered(contact) ? { ...contact, cid: cids.get(contact.serverId!) } : contact,
    ),
  );
  return true;
}

/**
 * Binds the chats that are not bound yet. Others wait for the end of the first try, however it
 * ends, and hear of each later one that binds a chat.
 */
export async function bindConversations(signal: AbortSignal): Promise<void> {
  const isFirst = !getBindCidReadyEmitted();
  if (!isFirst && !getContacts().some(lacksConversation)) return;
  let hasBound = false;
  try {
    hasBound = await takeConversations(signal);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to bind contact cid:', error);
  }
  if (signal.aborted || !(isFirst || hasBound)) return;
  setBindCidReadyEmitted(true);
  appEvents.emit(EVENTS.BIND_CID_READY);
}
