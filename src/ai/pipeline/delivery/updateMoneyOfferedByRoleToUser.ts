import { updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { applyPendingMessagesUpdate } from '@/roles/contacts/pendingMessages';
import {
  filterPendingRedPacketMessages,
  filterPendingTransferMessages,
} from '../../pending/pendingMessages';

/**
 * Adds the role's pending transfers and unopened red packets (gifts of money) to the role's record,
 * or deletes them from the record. Ignores all other messages.
 */
export function updateMoneyOfferedByRoleToUser(
  contactId: string,
  type: 'add' | 'delete',
  messages: readonly LocalMessage[],
): void {
  const transfers = filterPendingTransferMessages(messages);
  const redPackets = filterPendingRedPacketMessages(messages);
  if (transfers.length + redPackets.length === 0) return;
  const toChange = (messages: LocalMessage[]) => ({ type, added: messages, deleted: messages });
  updateRole(contactId, (role) =>
    applyPendingMessagesUpdate(
      applyPendingMessagesUpdate(role, 'pendingTransferMessages', toChange(transfers)),
      'pendingRedPacketMessages',
      toChange(redPackets),
    ),
  );
}
