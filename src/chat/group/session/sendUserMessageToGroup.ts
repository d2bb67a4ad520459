import { MessageType } from '@/ai';
import type { ChatController } from '../../session/ChatController';
import { createAndShowUserMessage } from '../../session/sending/createAndShowUserMessages';
import { validateSendMessage } from '../../session/sending/sendingConditions';
import type { SendMessageResult } from '../../session/sending/sendMessage';
import { storeMessages } from '../../session/sending/storeMessages';
import { buildTextMessageContent } from '../../session/sending/textContent';
import { syncSingleMessage } from '../../session/sending/uploadMessage';
import { findExistingGroup } from '../records/updateGroup';
import { GROUP_MSG_COST } from '../records/groupConstants';
import { trackSentGroupMessage } from './groupTracking';
import { showAsLastGroupMessageInChatList } from './groupPreview';
import { getGroupMessageText } from './getGroupMessageText';
import type { GroupTextMessageOptions } from './types';

export interface OutgoingGroupMessage {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  content: string;
  type: MessageType;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
  options?: GroupTextMessageOptions;
}

/** Types of messages with a file, which must be uploaded before the message itself. */
const MESSAGE_TYPES_WITH_FILE = [MessageType.Image, MessageType.Voice];

/**
 * Shows a message from the user, stores it, and uploads it if it has no file. Returns undefined if
 * the message cannot be sent, for example because the user's balance is too low.
 */
export function sendUserMessageToGroup(
  chat: ChatController,
  { groupId, content: inputText, type, balance, options = {} }: OutgoingGroupMessage,
): SendMessageResult | undefined {
  const group = findExistingGroup(groupId);
  if (!inputText.trim() || !group || chat.session.aborted) return undefined;
  // `validateSendMessage` requires a balance above the given minimum. A balance of exactly
  // `GROUP_MSG_COST` is sufficient, so subtract 1.
  if (!validateSendMessage(balance, GROUP_MSG_COST - 1)) return undefined;
  const content =
    type === MessageType.Text
      ? buildTextMessageContent(inputText, options.quotedMessage)
      : inputText;
  const hasFile = MESSAGE_TYPES_WITH_FILE.includes(type);
  const message = createAndShowUserMessage(chat, content, {
    lastMessageTime: group.lastMessageTime,
    syncStatus: hasFile ? 'local' : 'pending',
  });
  trackSentGroupMessage(group, message, getGroupMessageText(content), type, options);
  showAsLastGroupMessageInChatList(groupId, message);
  const stored = storeMessages(chat, [message]);
  void syncSingleMessage(chat, message, stored);
  return { message, stored };
}
