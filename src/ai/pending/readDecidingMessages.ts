import type { LocalMessage } from '@/model';
import { MessageRepository, type MessageCursor } from '@/store';
import { PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT } from './pendingMessages';

const RED_PACKET = 'red_packet';

async function getRedPackets(chatId: string): Promise<LocalMessage[]> {
  const found: LocalMessage[] = [];
  let cursor: MessageCursor | undefined;
  do {
    const options = { actionType: RED_PACKET, limit: 100, cursor };
    const page = await MessageRepository.searchMessages(chatId, RED_PACKET, options);
    found.push(...page.messages);
    cursor = page.nextCursor;
  } while (cursor);
  return found.reverse();
}

/**
 * The messages that decide what awaits the user in a chat: its red packets, and the user's last
 * words. A long chat is not read whole each time that somebody looks at the list.
 */
export async function readDecidingMessages(chatId: string): Promise<LocalMessage[]> {
  const [redPackets, { messages: lastOfUser }] = await Promise.all([
    getRedPackets(chatId),
    MessageRepository.getMemberMessages(chatId, {
      isCurrentUser: true,
      limit: PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT + 1,
    }),
  ]);
  const decided = new Map([...redPackets, ...lastOfUser].map((message) => [message.id, message]));
  return [...decided.values()];
}
