import { createMessage, deriveReplyMessageId } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import { getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../../session/ChatController';
import { getStorableAvatarUrl } from '../records/updateGroup';
import type { GroupRoundMessage } from '../rounds/types';

/**
 * Creates a chat message for each sentence of a reply. `jobId` is the id of the AI job that has
 * written the reply.
 */
export function createGroupReplyMessages(
  groupId: string,
  chat: ChatController,
  messages: GroupRoundMessage[],
  jobId: string | undefined,
): LocalMessage[] {
  const startTime = getTimeAfterLastMessage(groupId, chat);
  return messages.map((message) => {
    const { sequence } = message;
    const created = createMessage('assistant', buildContent(message), { syncStatus: 'pending' });
    return {
      ...created,
      // If a reply is fetched again after a restart, its messages get the same ids, so they are not
      // stored twice.
      id: jobId ? deriveReplyMessageId(jobId, sequence) : created.id,
      createdAt: startTime + sequence,
    };
  });
}

const buildContent = ({
  sentence,
  senderId,
  senderName,
  senderAvatar,
}: GroupRoundMessage): string =>
  JSON.stringify({
    type: 'text',
    content: sentence,
    groupSenderId: senderId,
    groupSenderName: senderName,
    groupSenderAvatar: getStorableAvatarUrl(senderAvatar),
  });

/**
 * Returns the current time, or a later time if the chat has messages from a device whose clock is
 * ahead. The new messages then still appear at the end of the chat.
 */
function getTimeAfterLastMessage(groupId: string, chat: ChatController): number {
  const lastShownTime = chat.topmost.getView().messages.at(-1)?.createdAt ?? 0;
  const lastListedTime = getGroupById(groupId)?.lastMessageTime ?? 0;
  return Math.max(getServerTime(), lastShownTime + 1, lastListedTime + 1);
}
