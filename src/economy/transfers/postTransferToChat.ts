import { atomStore, transferParamsAtom } from '@/core/state';
import type { TransferUpdate } from '@/model';

/**
 * Posts a new transfer, or the user's response to a role's transfer, to the role's chat. The chat
 * session subscribes to `transferParamsAtom`, even if the chat is not open, and stores the message
 * before this function returns. So a crash afterwards does not lose the message.
 */
export function postTransferToChat(transfer: TransferUpdate): void {
  atomStore.set(transferParamsAtom, transfer);
}
