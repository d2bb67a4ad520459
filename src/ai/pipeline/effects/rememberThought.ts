import { QUIETLY } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { truncateMemoryContent } from '@/roles/memories';
import { rememberFact } from './rememberFact';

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
  const signal = getSessionSignal();
  const content = truncateMemoryContent(thought);
  if (!content || !(await isAcceptable(content)) || signal.aborted) return;
  // The chat may have been bound to the server since the role answered.
  const role = getContacts().find(({ id }) => id === contact.id);
  if (role) await rememberFact(content, role);
}
