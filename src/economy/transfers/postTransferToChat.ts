import { atomStore, transferParamsAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';

/*
 * The chat session listens to `transferParamsAtom`, even if the chat is not open. It stores the
 * transfer before these functions return, so that a later crash does not lose the transfer.
 */

export const postNewTransfer = (transfer: TransferMessageContent): void =>
  atomStore.set(transferParamsAtom, { transferAction: transfer });

/**
 * Posts the user's response to a role's transfer. `message` is the role's message about the
 * transfer, and `transfer` is the new content of this message.
 */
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
