import type { LocalMessage } from '@/model';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import { removeDuplicateMessages } from '../messageUtils';
import type { OpenChatScreens } from './OpenChatScreens';

/**
 * Deletes messages of a role from the chat, the device and the server. Keeps red packets (gifts of
 * money), because they already belong to the user. Returns the ids of the deleted messages.
 */
export function deleteReplyExceptRedPackets(
  contactId: string,
  messages: readonly LocalMessage[],
  { setMessages }: OpenChatScreens,
): string[] {
  const deleted = removeDuplicateMessages(messages).filter((message) => !isRedPacket(message));
  const deletedIds = deleted.map(({ id }) => id);
  deleteMessagesFromAllSources(deletedIds, contactId, setMessages, deleted);
  // Remove the deleted transfers from the role's pending transfers, because the user can no longer
  // accept them.
  updateMoneyOfferedByRoleToUser(contactId, 'delete', deleted);
  return deletedIds;
}
