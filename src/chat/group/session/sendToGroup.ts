import { MessageType } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../../session/OpenChat';
import { toTextContent, validateSendMessage } from '../../session/sending/sendMessage';
import { showOwnMessage } from '../../session/sending/showOwnMessages';
import { storeMessages } from '../../session/sending/storeMessages';
import { uploadMessage } from '../../session/sending/uploads';
import { GROUP_MSG_COST } from '../records/groupConstants';
import { trackGroupSend } from './groupTracking';
import { showInList } from './preview';
import { getOpenGroup } from './readRound';
import { getSpokenText } from './spokenText';
import type { GroupSubmitOptions } from './types';

interface Outgoing {
  /** The group's id on this device. */
  groupId: string;
  content: string;
  type: MessageType;
  /** Absent while it is not known. */
  balance?: number;
  options?: GroupSubmitOptions;
}

/** Files travel once the storage has them. */
const WAITING = [MessageType.Image, MessageType.Voice];

/**
 * Shows a message of the user, and starts to store and to upload it. Answers nothing when it is
 * refused. A round reads the store, so it waits until the message is there.
 */
export function sendToGroup(
  chat: OpenChat,
  { groupId, content: given, type, balance, options = {} }: Outgoing,
): { message: LocalMessage; stored: Promise<boolean> } | undefined {
  const group = getOpenGroup(groupId);
  if (!given.trim() || !group || chat.session.aborted) return undefined;
  if (!validateSendMessage(balance, GROUP_MSG_COST - 1)) return undefined;
  const content = type === MessageType.Text ? toTextContent(given, options.quotedMessage) : given;
  const syncStatus = WAITING.includes(type) ? 'local' : 'pending';
  const { lastMessageTime } = group;
  const message = showOwnMessage(chat, content, { contact: { lastMessageTime }, syncStatus });
  trackGroupSend(group, message, getSpokenText(content), type, options);
  showInList(groupId, message);
  const stored = storeMessages(chat, [message]);
  if (syncStatus === 'pending')
    void stored.then((isStored) => isStored && uploadMessage(chat, message));
  return { message, stored };
}
