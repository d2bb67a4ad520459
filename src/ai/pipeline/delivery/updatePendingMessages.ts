import { changeRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import {
  filterPendingRedPacketMessages,
  filterPendingTransferMessages,
} from '../../pending/pendingMessages';

/** Notes on the role's record what awaits the user in these messages of its, or no longer does. */
export function updatePendingMessages(
  contactId: string,
  type: 'add' | 'delete',
  messages: readonly LocalMessage[],
): void {
  const transfers = filterPendingTransferMessages(messages);
  const redPackets = filterPendingRedPacketMessages(messages);
  if (transfers.length + redPackets.length === 0) return;
  const toChange = (found: LocalMessage[]) => ({ type, added: found, deleted: found });
  changeRole(contactId, (role) =>
    applyPendingMessagesUpdate(
      applyPendingMessagesUpdate(role, 'pendingTransferMessages', toChange(transfers)),
      'pendingRedPacketMessages',
      toChange(redPackets),
    ),
  );
}
