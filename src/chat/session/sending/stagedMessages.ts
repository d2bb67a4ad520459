import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { showNewMessages } from '../reading/showMessages';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './syncMultipleMessages';
import { showUploadStatesFromDatabase } from './uploadStates';

/**
 * Stores and uploads messages, but hides them until the caller calls `reveal` or
 * `stopHidingMessages`. The messages can then appear one after another, as if the role were typing.
 * After a restart of the app, no message is hidden. Never rejects.
 */
export async function stage(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/**
 * Stops hiding messages, so that they appear when the chat is next loaded. Also call this for
 * deleted messages, because their ids are no longer needed in `undisplayedMessageIds`.
 */
export const stopHidingMessages = (messages: LocalMessage[]): void =>
  messages.forEach(({ id }) => undisplayedMessageIds.delete(id));

/**
 * Shows a stored message, which may have been hidden by `stage`. If the chat is closed, the message
 * appears when the chat is opened again.
 */
export function reveal(chat: ChatController, message: LocalMessage): void {
  undisplayedMessageIds.delete(message.id);
  showNewMessages(chat, [message]);
  // Refresh the upload state, since the message may have been uploaded while it was hidden.
  void showUploadStatesFromDatabase(chat);
}
