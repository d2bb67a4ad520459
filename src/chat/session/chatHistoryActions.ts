import type { ChatScreenStateSetters } from '@/ai';
import { updateRecognitionMessage } from './media/updateRecognitionMessage';
import type { MediaToTextConverterOptions } from './media/types';
import type { ChatController } from './ChatController';
import { loadMore } from './reading/loadMore';
import { loadNewer } from './reading/loadNewer';
import { convertToAudio } from './sending/convertToAudio';
import { deleteMessage, editMessage } from './sending/editMessages';
import { reveal } from './sending/stagedMessages';
import { deleteMessagesFromDeviceOnly } from './sending/storeMessages';
import { syncMultipleMessages } from './sending/syncMultipleMessages';
import type { ChatHistoryActions } from './types';

export const createChatHistoryActions = (chat: ChatController): ChatHistoryActions => ({
  setMessages: chat.setMessages,
  loadMore: (options) => loadMore(chat, options),
  loadNewer: () => loadNewer(chat),
  syncMultipleMessages: (messages) => syncMultipleMessages(chat, messages),
  deleteMessage: (messageId) => deleteMessage(chat, messageId),
  editMessage: (messageId, action) => editMessage(chat, messageId, action),
  convertToAudio: (messageId, spoken) => convertToAudio(chat, messageId, spoken),
});

/** Returns the functions with which `useAIGeneration` shows a role's reply in the chat. */
export const createChatScreenStateSetters = (chat: ChatController): ChatScreenStateSetters => ({
  setStatus: (status) => chat.change({ status }),
  setMessages(update) {
    const idsBefore = chat.getView().messages.map(({ id }) => id);
    chat.setMessages(update);
    // `update` can remove messages, for example when a new reply replaces an earlier one. Mark
    // these messages as deleted, so that they cannot appear again or be quoted.
    const remainingIds = new Set(chat.getView().messages.map(({ id }) => id));
    chat.markAsDeleted(idsBefore.filter((id) => !remainingIds.has(id)));
  },
  showMessage: (message) => reveal(chat, message),
  setUnreadMessageIds: (unreadMessageIds) => chat.change({ unreadMessageIds }),
});

/**
 * Returns the functions that update or remove a message while its image or recording is converted
 * to text.
 */
export const createMediaMessageUpdaters = (
  chat: ChatController,
): Required<
  Pick<MediaToTextConverterOptions, 'updateRecognitionMessage' | 'removeLocalMessage'>
> => ({
  updateRecognitionMessage: (messageId, changes) =>
    updateRecognitionMessage(chat, messageId, changes),
  removeLocalMessage: (messageId) => deleteMessagesFromDeviceOnly(chat, [messageId]),
});
