import type { ChatTransferRecord } from '../content/transferRecords';
import type { ChatPerson } from '../data/useChatPeople';

/**
 * Returns the person who has paid the transfer. If the payer's id is unknown, returns the sender of
 * the message.
 */
export function getPayer(
  { message, action }: ChatTransferRecord,
  me: ChatPerson,
  role: ChatPerson,
): ChatPerson {
  const payer = [me, role].find(({ ids }) => ids.includes(action.transferRoleId));
  return payer ?? (message.role === 'user' ? me : role);
}
