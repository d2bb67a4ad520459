import type { ChatTransferRecord } from '../content/transferRecords';
import type { Person } from '../data/useChatPeople';

/**
 * Returns the person who has paid a transfer. If the payer's id is unknown, returns the sender of
 * the message.
 */
export function getPayer(
  { message, action }: ChatTransferRecord,
  me: Person,
  role: Person,
): Person {
  const payer = [me, role].find(({ ids }) => ids.includes(action.transferRoleId));
  return payer ?? (message.role === 'user' ? me : role);
}
