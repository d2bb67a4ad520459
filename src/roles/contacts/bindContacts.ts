import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import {
  contactsAtom,
  getContacts,
  setBindCidReadyEmitted,
  setContacts,
  store,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { batchImportMessages } from '@/store/sync';
import { createContact } from './botApi';
import { convertContactToServer } from './convertToServer';
import { getLastMessagesByCid } from './lastMessagesApi';
import { mergeContactsWithRemotePriority } from './mergeContacts';
import { getAllRemoteContacts } from './serverContacts';

/** Whether the session in which the work began still lasts. */
type IsCurrent = () => boolean;

/** The server has yet to hear of this role, so that its silence does not mean a deletion. */
const isNewToServer = ({ id, cid, serverId }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !cid && !serverId;

async function takeServerContacts(isCurrent: IsCurrent, failure: string): Promise<void> {
  const known = new Set(getContacts().map(({ id }) => id));
  // The list may be older than a role that was added while it was read.
  const isMissed = (contact: Contact) => isNewToServer(contact) || !known.has(contact.id);
  try {
    const remote = await getAllRemoteContacts(true);
    if (!isCurrent() || remote.length === 0) return;
    const local = getContacts();
    const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
    const named = new Set([...remote, ...merged].map(({ id }) => id));
    const missed = local.filter((contact) => isMissed(contact) && !named.has(contact.id));
    setContacts(() => [...merged, ...missed]);
  } catch (error) {
    if (isCurrent()) logger.error(failure, error);
  }
}

export const mergeServerContacts = (isCurrent: IsCurrent): Promise<void> =>
  takeServerContacts(isCurrent, 'Failed to get remote contacts:');

/** What fails here is tried again at the next start. */
export async function createMissingBots(isCurrent: IsCurrent): Promise<void> {
  const missing = getContacts().filter(isNewToServer);
  if (missing.length === 0) return;
  await Promise.allSettled(
    missing.map((contact) => {
      logger.log('create contact', contact.id);
      return createContact(convertContactToServer(contact));
    }),
  );
  if (isCurrent()) await takeServerContacts(isCurrent, 'Failed to create contacts:');
}

/** Others wait for the end of this, however it ends. */
export async function bindConversations(isCurrent: IsCurrent): Promise<void> {
  try {
    const { results } = await batchImportMessages();
    if (!isCurrent()) return;
    const cids = new Map(results?.map(({ botId, cid }) => [botId, cid]));
    const isAnswered = ({ cid, serverId }: Contact) => !cid && !!serverId && cids.has(serverId);
    if (getContacts().some(isAnswered)) {
      setContacts((contacts) =>
        contacts.map((contact) =>
          isAnswered(contact) ? { ...contact, cid: cids.get(contact.serverId!) } : contact,
        ),
      );
    }
  } catch (error) {
    if (!isCurrent()) return;
    logger.error('Failed to bind contact cid:', error);
  }
  setBindCidReadyEmitted(true);
  appEvents.emit(EVENTS.BIND_CID_READY);
}

const lacksPreview = ({ cid, lastMessage }: Contact): boolean => !!cid && !lastMessage;

async function fillPreviews(isCurrent: IsCurrent): Promise<void> {
  const cids = getContacts()
    .filter(lacksPreview)
    .map(({ cid }) => cid!);
  const asked = new Set(cids);
  try {
    const answer = await getLastMessagesByCid(cids);
    if (!isCurrent()) return;
    const newest = new Map(answer.map((chat) => [chat.cid, chat]));
    const fill = (contact: Contact): Contact => {
      if (!lacksPreview(contact) || !asked.has(contact.cid!)) return contact;
      const { lastMessagePreview, lastClientMessageTs } = newest.get(contact.cid!) ?? {};
      const lastMessage = lastMessagePreview ?? '';
      if (lastMessage === contact.lastMessage) return contact;
      // The list is in the order of these times.
      const lastMessageTime = lastClientMessageTs ?? contact.lastMessageTime;
      return { ...contact, lastMessage, lastMessageTime };
    };
    setContacts((contacts) => contacts.map(fill));
  } catch (error) {
    if (isCurrent()) logger.error('Failed to get last messages:', error);
  }
}

/** Asks the server once, as soon as a bound chat has no preview. The result ends the wait. */
export function fillPreviewsWhenMissing(isCurrent: IsCurrent): () => void {
  const fillOnce = () => {
    if (!getContacts().some(lacksPreview)) return;
    stop();
    void fillPreviews(isCurrent);
  };
  const stop = store.sub(contactsAtom, fillOnce);
  fillOnce();
  return stop;
}
