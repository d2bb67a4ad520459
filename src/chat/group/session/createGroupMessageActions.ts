import type { ChatController } from '../../session/ChatController';
import { loadMore } from '../../session/reading/loadMore';
import { loadNewer } from '../../session/reading/loadNewer';
import { convertToAudio } from '../../session/sending/convertToAudio';
import { deleteMessage, editMessage } from '../../session/sending/editMessages';
import { syncMultipleMessages } from '../../session/sending/syncMultipleMessages';
import { refreshLastGroupMessageInChatList } from './groupPreview';
import type { GroupMessageActions } from './types';

/**
 * Returns the actions on existing messages. Deleting or editing a message also updates the group's
 * preview in the list of chats.
 */
export const createGroupMessageActions = (
  groupId: string,
  chat: ChatController,
): GroupMessageActions => ({
  loadMore: (options) => loadMore(chat, options),
  loadNewer: () => loadNewer(chat),
  deleteMessage(messageId) {
    deleteMessage(chat, messageId);
    void refreshLastGroupMessageInChatList(groupId, chat);
  },
  async editMessage(messageId, action) {
    const editing = editMessage(chat, messageId, action);
    // Update the group's preview in the chat list immediately, without waiting for the upload of
    // the edit.
    void refreshLastGroupMessageInChatList(groupId, chat);
    await editing;
  },
  convertToAudio: (messageId, spoken) => convertToAudio(chat, messageId, spoken),
  async resendMessage(message) {
    await syncMultipleMessages(chat, [message]);
  },
});
