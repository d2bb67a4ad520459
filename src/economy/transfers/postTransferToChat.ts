import { atomStore, transferParamsAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';

/*
 * The chat session listens to the atom, even if the chat is not open, and stores the change before
 * these functions return. So a later crash does not lose it.
 */

export const postNewTransfer = (transfer: TransferMessageContent): void =>
  atomStore.set(transferParamsAtom, { transferAction: transfer });

/** Posts the user's response to a role's transfer, which is the content of `message`. */
export function postTransferResponse(
  message: LocalMessage,
  transfer: TransferMessageContent,
  { skipServerSync }: { skipServerSync?: boolean } = {},
): void {
  atomStore.set(transferParamsAtom, {
    transferAction: transfer,
    updatedOriginalMessage: { ...message, content: JSON.stringify(transfer) },
    skipServerSync,
  });
}
