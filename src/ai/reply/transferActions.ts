import { getServerTime } from '@/core/api/serverTime';
import type { TransferAction } from '@/model';
import { createId } from '@/platform/ids';
import type { ReplyAction } from './replyAction';

/** A transfer as it is stored: in cents, with its two sides, waiting for the user's answer. */
function completeTransfer(action: ReplyAction, contactId: string, profileId: string) {
  const cents = Math.round(Number(action.amount) * 100);
  if (!Number.isSafeInteger(cents) || cents <= 0) return [];
  const transfer = {
    type: 'transfer',
    id: createId(),
    status: 'pending',
    amount: cents,
    // The server takes no transfer without one.
    note: typeof action.note === 'string' ? action.note : '',
    transferRoleId: contactId,
    receiverRoleId: profileId,
    transferTime: getServerTime(),
  } satisfies TransferAction;
  return [{ ...action, ...transfer }];
}

/** Completes the transfers of a reply, in which a model writes main units of the currency. */
export function handleTransferMessage({
  actions,
  contactId,
  profileId,
}: {
  actions: readonly ReplyAction[];
  contactId?: string;
  profileId?: string;
}): ReplyAction[] {
  if (!contactId || !profileId) return [...actions];
  return actions.flatMap((action) =>
    action.type === 'transfer' ? completeTransfer(action, contactId, profileId) : [action],
  );
}
