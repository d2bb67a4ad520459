import { QUIETLY } from '@/core/api';
import { getSessionGeneration } from '@/core/events';
import { checkText } from '@/core/moderation';
import { changeRole, getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import {
  getCachedOrContactMemoryList,
  getPreferredMemoryList,
  truncateMemoryContent,
} from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';
import { appendAndSyncContactMemory } from './appendMemory';

function getMemories(contact: Contact): MemoryItem[] {
  const current = getContacts().find(({ id }) => id === contact.id) ?? contact;
  return getCachedOrContactMemoryList(current.cid, getPreferredMemoryList(current));
}

/** Memories may fail the content review, and an unreviewed one is not kept either. */
async function isAcceptable(content: string): Promise<boolean> {
  try {
    return (await checkText(content, 'PERSONA_INPUT', QUIETLY)).isApproved;
  } catch {
    return false;
  }
}

/** Keeps a thought of the role as a memory. */
export async function rememberThought(thought: string, contact: Contact): Promise<void> {
  const session = getSessionGeneration();
  const content = truncateMemoryContent(thought);
  if (!content || !(await isAcceptable(content)) || getSessionGeneration() !== session) return;

  await appendAndSyncContactMemory({
    contact,
    content,
    currentMemoryList: getMemories(contact),
    persistMemoryList([memory]) {
      if (!memory || getSessionGeneration() !== session) return;
      // Other memories may have come while the server stored this one.
      const others = getMemories(contact).filter(
        ({ clientMemoryId }) => clientMemoryId !== memory.clientMemoryId,
      );
      if (contact.cid) setMemoryListByCid(contact.cid, [memory, ...others]);
      changeRole(contact.id, { memoryList: [memory, ...others] });
    },
  });
}
