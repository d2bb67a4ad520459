import { getServerTime } from '@/core/api/serverTime';
import type { TransferMessageContent } from '@/model';
import { createId } from '@/platform/ids';
import type { RoleAction } from './replyAction';

/**
 * Returns a list with the transfer in its stored form: pending, in cents, with sender and receiver.
 * The list is empty if the amount is invalid.
 */
function toStoredTransfers(action: RoleAction, contactId: string, profileId: string) {
  const cents = Math.round(Number(action.amount) * 100);
  if (!Number.isSafeInteger(cents) || cents <= 0) return [];
  const transfer = {
    type: 'transfer',
    id: createId(),
    status: 'pending',
    amount: cents,
    // The server requires a note, so use an empty note if there is none.
    note: typeof action.note === 'string' ? action.note : '',
    transferRoleId: contactId,
    receiverRoleId: profileId,
    transferTime: getServerTime(),
  } satisfies TransferMessageContent;
  return [{ ...action, ...transfer }];
}

/**
 * Adds the missing fields to the transfers in a reply, because models write only the amount and a
 * note. Removes transfers with an invalid amount.
 */
export function handleTransferMessage({
  actions,
  contactId,
  profileId,
}: {
  actions: readonly RoleAction[];
  contactId?: string;
  profileId?: string;
}): RoleAction[] {
  if (!contactId || !profileId) return [...actions];
  return actions.flatMap((action) =>
    action.type === 'transfer' ? toStoredTransfers(action, contactId, profileId) : [action],
  );
}
