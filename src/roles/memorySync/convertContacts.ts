import { getContacts, setContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { getPreferredMemoryList, truncateMemoryContent } from '../memories/memoryList';
import { ensureMemoryListClientTimestamps } from '../memories/memoryTimestamps';
import { setMemoryListByCid } from './memoryCache';
import {
  getMemorySyncProgress,
  isCidConverted,
  markCidConverted,
  saveMemorySyncProgress,
} from './syncProgress';

/**
 * Converts the memories in a role's record to a list, with the ids and times that the server needs.
 */
export const convertContactToMemoryList = (contact: Contact): MemoryItem[] =>
  ensureMemoryListClientTimestamps(
    getPreferredMemoryList(contact).map((item) => ({
      ...item,
      content: truncateMemoryContent(item.content),
      clientMemoryId: item.clientMemoryId || createId(),
    })),
  );

/**
 * Copies the memories that early app versions stored in the roles' records to the memory cache.
 * Adds missing ids, because an upload needs them.
 */
export function convertAllContacts(): void {
  const progress = getMemorySyncProgress();
  if (progress.status === 'idle') saveMemorySyncProgress({ ...progress, status: 'converting' });

  for (const contact of getContacts()) {
    if (!contact.cid || isCidConverted(contact.cid)) continue;
    const list = convertContactToMemoryList(contact);
    if (list.length > 0) setMemoryListByCid(contact.cid, list);
    markCidConverted(contact.cid);
  }

  const convertedCids = new Set(getMemorySyncProgress().convertedCids);
  const hasConvertedText = ({ cid, memories }: Contact) =>
    !!memories && !!cid && convertedCids.has(cid);
  if (getContacts().some(hasConvertedText)) {
    setContacts((contacts) =>
      contacts.map((contact) =>
        hasConvertedText(contact) ? { ...contact, memories: '' } : contact,
      ),
    );
  }
  saveMemorySyncProgress({ ...getMemorySyncProgress(), status: 'syncing' });
}
