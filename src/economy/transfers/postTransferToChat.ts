import { atomStore, transferParamsAtom } from '@/core/state';
import type { TransferUpdate } from '@/model';

/**
 * Posts a new transfer, or the user's response to a role's transfer, to the role's chat. The chat
 * session listens to this atom, and stores each transfer as soon as the atom is set, even if the
 * chat is not open.
 */
export function postTransferToChat(transfer: TransferUpdate): void {
  atomStore.set(transferParamsAtom, transfer);
}
