import { parseMessageContent } from '@/model';
import type { ChatController } from '../ChatController';
import { editMessage } from './editMessages';

/** Marks a gift as opened. Does nothing if the gift is open already. */
export async function openGift(chat: ChatController, messageId: string): Promise<void> {
  const message = chat.findShownMessage(messageId);
  const gift = message && parseMessageContent(message.content);
  if (gift?.type !== 'gift' || gift.giftAction !== 'send') return;
  await editMessage(chat, messageId, { ...gift, giftAction: 'open' });
}
