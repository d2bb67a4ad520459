import type { ChatTransferRecord } from '../content/transferRecords';
import type { Person } from '../data/usePeople';

/** Who paid. Where no known id says so, it is who wrote the message. */
export function getPayer(
  { message, action }: ChatTransferRecord,
  me: Person,
  role: Person,
): Person {
  const payer = [me, role].find(({ ids }) => ids.includes(action.transferRoleId));
  return payer ?? (message.role === 'user' ? me : role);
}
