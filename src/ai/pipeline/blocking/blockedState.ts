import { logger } from '@/core/diagnostics';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer } from '@/roles/contacts';
import type { ReplyRun } from '../run/ReplyRun';

/** Tells the server whether the role blocks the user. */
export async function syncBlockedStateToServer(
  contact: Pick<Contact, 'id' | 'serverId'> | undefined,
  blocked: boolean,
): Promise<void> {
  if (!contact?.id) return;
  const { id, serverId } = contact;
  const result = await updateContactToServer({ serverId, updateInfo: { id, blocked } });
  if (result.success) return;
  const message = 'Failed to sync blocked state to server';
  const { hasDeletedOnServer } = result;
  logger.error(message, { roleId: id, serverId, blocked, hasDeletedOnServer });
  throw new Error(message, { cause: result });
}

/** Has the role block the user or not: here and on the server, or else not at all. */
export async function changeBlocked(
  run: ReplyRun,
  blocked: boolean,
  failureText: string,
): Promise<void> {
  const { contact } = run;
  changeRole(contact.id, { blocked });
  try {
    await syncBlockedStateToServer(contact, blocked);
  } catch {
    if (run.isOutlived) return;
    changeRole(contact.id, { blocked: !blocked });
    toast.error(failureText);
  }
}
