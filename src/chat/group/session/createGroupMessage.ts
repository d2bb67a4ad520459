import { createMessage } from '@/ai';
import type { LocalMessage } from '@/model';
import { toStoredAvatar } from '../records/readGroupMembers';
import type { GroupRoundMessage } from '../rounds';

/** What a member says in a round that is ready at the given time. */
export function createGroupMessage(
  { sequence, sentence, senderId, senderName, senderAvatar }: GroupRoundMessage,
  readyTime: number,
): LocalMessage {
  const content = JSON.stringify({
    type: 'text',
    content: sentence,
    groupSenderId: senderId,
    groupSenderName: senderName,
    groupSenderAvatar: toStoredAvatar(senderAvatar).avatar,
  });
  const message = createMessage('assistant', content, { syncStatus: 'pending' });
  return { ...message, createdAt: readyTime + sequence };
}
