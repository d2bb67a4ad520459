import { updateContactToServer, type ContactUpdateResult } from '@/roles/contacts';

/** Tells the server what a role is to know of the user. */
export const savePersona = (
  serverId: string | undefined,
  myPersona: string,
): Promise<ContactUpdateResult> =>
  updateContactToServer({
    serverId,
    updateInfo: { myPersona },
    // Of a whole role empty texts are left out, and the old one would come back.
    emptied: myPersona ? [] : ['myPersona'],
  });
