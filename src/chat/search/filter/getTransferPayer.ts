import type { ChatTransferRecord } from '../content/transferRecords';
import type { ChatParticipant } from '../data/useChatParticipants';

/**
 * Returns the person who has sent the money. If the payer's id is unknown, returns the sender of
 * the message.
 */
export function getTransferPayer(
  { message, action }: ChatTransferRecord,
  me: ChatParticipant,
  role: ChatParticipant,
): ChatParticipant {
  const payer = [me, role].find(({ ids }) => ids.includes(action.transferRoleId));
  return payer ?? (message.role === 'user' ? me : role);
}
