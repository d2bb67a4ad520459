import { readContent } from '@/model';
import type { OpenChat } from '../OpenChat';
import { editMessage } from './editMessages';

/** Unwraps a gift, once. */
export async function openGift(chat: OpenChat, messageId: string): Promise<void> {
  const message = chat.getView().messages.find(({ id }) => id === messageId);
  const gift = message && readContent(message.content);
  if (gift?.type !== 'gift' || gift.giftAction !== 'send') return;
  await editMessage(chat, messageId, { ...gift, giftAction: 'open' });
}
