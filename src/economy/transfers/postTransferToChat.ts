import { atomStore, transferParamsAtom } from '@/core/state';
import type { TransferUpdate } from '@/model';

/**
 * Posts a new transfer, or the user's response to a role's transfer, to the role's chat, even if
 * the chat is not open. The chat session stores the transfer before this function returns, so a
 * later crash does not lose the transfer.
 */
export function postTransferToChat(transfer: TransferUpdate): void {
  atomStore.set(transferParamsAtom, transfer);
}
