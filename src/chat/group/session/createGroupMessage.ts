import { createAnswerId, createMessage } from '@/ai';
import type { LocalMessage } from '@/model';
import { toStoredAvatar } from '../records/readGroupMembers';
import type { GroupRoundMessage } from '../rounds';

/**
 * What a member says in a round that is ready at the given time. The job that wrote the round gives
 * the message its id, so that one that is fetched again after a reload is known.
 */
export function createGroupMessage(
  { sequence, sentence, senderId, senderName, senderAvatar }: GroupRoundMessage,
  readyTime: number,
  jobId?: string,
): LocalMessage {
  const content = JSON.stringify({
    type: 'text',
    content: sentence,
    groupSenderId: senderId,
    groupSenderName: senderName,
    groupSenderAvatar: toStoredAvatar(senderAvatar).avatar,
  });
  const message = createMessage('assistant', content, { syncStatus: 'pending' });
  return {
    ...message,
    id: jobId ? createAnswerId(jobId, sequence) : message.id,
    createdAt: readyTime + sequence,
  };
}
