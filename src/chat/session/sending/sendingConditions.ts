import { showInsufficientBalance } from '@/core/balance';
import type { Contact } from '@/model';
import { isChatBlocked, isSourceDeleted } from '@/roles/contacts';
import type { ChatController } from '../ChatController';

/**
 * Whether the user may send messages to this role. `isChatBlocked` means that the server forbids
 * the chat. If the role has blocked the user, the user can still send messages.
 */
export const canSendMessagesToRole = (chat: ChatController, contact?: Contact): boolean =>
  !chat.session.aborted && !isSourceDeleted(contact) && !isChatBlocked(contact);

/**
 * Returns whether the balance is higher than `minimum`, so that the user can pay for a reply. If
 * not, also shows a dialog about the balance. An unknown balance counts as sufficient.
 */
export function validateSendMessage(balance: number | undefined, minimum = 0): boolean {
  if (balance === undefined || balance > minimum) return true;
  showInsufficientBalance();
  return false;
}
