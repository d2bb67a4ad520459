import { MessageType, MIN_BALANCE_FOR_IMAGE } from '@/ai';
import type { Contact } from '@/model';
import type { ChatController } from '../ChatController';
import { canSendMessagesToRole, validateSendMessage } from '../sending/sendingConditions';
import { sendMessageWithoutChecks, type SendMessageResult } from '../sending/sendMessage';
import { getMinBalanceToSendRecordings } from './minBalanceForVoice';
import type { MediaType } from './types';

interface RoleChat {
  chat: ChatController;
  contact?: Contact;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

/**
 * Adds a message with an image or a recording to a 1:1 chat. Returns undefined if the user may not
 * send messages to this role, or if the balance is too low.
 */
export function addMediaToRoleChat(
  { chat, contact, balance }: RoleChat,
  content: string,
  type: MediaType,
): SendMessageResult | undefined {
  const isImage = type === 'user_image';
  const minimum = isImage ? MIN_BALANCE_FOR_IMAGE : getMinBalanceToSendRecordings();
  if (!canSendMessagesToRole(chat, contact) || !validateSendMessage(balance, minimum))
    return undefined;
  const kind = isImage ? MessageType.Image : MessageType.Voice;
  return sendMessageWithoutChecks(chat, content, { type: kind, contact });
}
