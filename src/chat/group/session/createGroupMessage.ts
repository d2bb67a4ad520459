import { createMessage } from '@/ai';
import type { LocalMessage } from '@/model';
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
    // The number of a picture that is built in changes with the next build.
    groupSenderAvatar: typeof senderAvatar === 'string' ? senderAvatar : undefined,
  });
  const message = createMessage('assistant', content, { syncStatus: 'pending' });
  return { ...message, createdAt: readyTime + sequence };
}
