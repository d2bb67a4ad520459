import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { changeRoleOptimistically, updateContactToServer } from '@/roles/contacts';

/**
 * Stores on the server whether the role blocks the user. Does nothing without a role. Logs the
 * reason and rejects if the request fails.
 */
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

/**
 * Updates whether a role blocks the user, first on the device and then on the server. If the server
 * refuses the change, reverts it and shows a toast. Never rejects.
 */
async function setUserBlockedByRole(
  contactId: string,
  blocked: boolean,
  failureText: string,
): Promise<void> {
  const contact = getContacts().find(({ id }) => id === contactId);
  if (!contact) return;
  try {
    await changeRoleOptimistically(contactId, { blocked }, () =>
      syncBlockedStateToServer(contact, blocked),
    );
  } catch {
    // Always show the error: `changeRoleOptimistically` rejects only if the request has failed, not
    // after a sign-out.
    toast.error(i18n.t(failureText));
  }
}

export const markUserBlockedByRole = (contactId: string): Promise<void> =>
  setUserBlockedByRole(contactId, true, '拉黑状态同步失败，请稍后重试');

export const markUserUnblockedByRole = (contactId: string): Promise<void> =>
  setUserBlockedByRole(contactId, false, '解除拉黑状态同步失败，请稍后重试');
