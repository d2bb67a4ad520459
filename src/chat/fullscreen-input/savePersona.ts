import { isApiFailure } from '@/core/api';
import { updateContact, updateContactToServer, type ContactUpdateResult } from '@/roles/contacts';

/** Tells the server what a role is to know of the user. */
export async function savePersona(
  serverId: string | undefined,
  myPersona: string,
): Promise<ContactUpdateResult> {
  if (myPersona || !serverId) return updateContactToServer({ serverId, updateInfo: { myPersona } });
  try {
    // Of a whole role empty texts are left out, and the old one would come back.
    await updateContact(serverId, { userPersona: '' });
    return { success: true };
  } catch (error) {
    const isDeleted = isApiFailure(error) && error.response?.status === 410;
    return { success: false, hasDeletedOnServer: isDeleted };
  }
}
