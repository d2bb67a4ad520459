import { getSessionSignal, rejectIfAborted } from '@/core/events';
import {
  createContactSetters,
  createUnclaimedMoneyListUpdaters,
} from '@/roles/contacts/contactSetters';
import { deleteChat } from '@/session';
import { cancelAllPendingReplies } from '../../session/replies/pendingReplies';
import { stopRepliesAndClearOpenScreens } from './stopRepliesAndClearOpenScreens';

/**
 * Rejects if the user signs out or the server fails. The messages are then deleted only on this
 * device, and come back when the user next opens the chat.
 */
export async function deleteChatHistoryEverywhere(chatId: string): Promise<void> {
  const { clearContactLastMessage } = createContactSetters(chatId);
  const { updateContactPendingTransfers, updateContactPendingRedPackets } =
    createUnclaimedMoneyListUpdaters(chatId);
  // Clear the open chat and stop all replies before the deletion. Otherwise, the chat could store
  // deleted messages again.
  clearContactLastMessage();
  stopRepliesAndClearOpenScreens(chatId);
  await rejectIfAborted(getSessionSignal(), deleteChat(chatId));
  // Cancel the pending replies after the deletion, not before. If the deletion failed, the user
  // would otherwise lose replies that are already paid for.
  cancelAllPendingReplies(chatId);
  updateContactPendingTransfers({ type: 'clear' });
  updateContactPendingRedPackets({ type: 'clear' });
}
