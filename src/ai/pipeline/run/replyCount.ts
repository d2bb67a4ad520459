import { getContacts, updateRole } from '@/core/state';

export function getNextReplyNumber(contactId: string): number {
  const role = getContacts().find(({ id }) => id === contactId);
  return (role?.interactionCount ?? 0) + 1;
}

export const countReply = (contactId: string): void =>
  updateRole(contactId, { interactionCount: getNextReplyNumber(contactId) });
