import { MessageType } from '@/ai';
import { giftParamsAtom, store } from '@/core/state';
import type { GiftMessageAction, GiftParams, GiftParamsItem } from '@/model';
import { isChatOpen } from '../OpenChat';
import { addMessage } from '../sending/sendMessage';
import type { Receiver } from './types';

const toGiftMessage = (
  { orderId, message }: GiftParams,
  { id, code, name, quantity, price, cabinetEntryId, extraFields }: GiftParamsItem,
): GiftMessageAction => ({
  type: 'gift',
  productCode: code || id,
  giftId: id,
  giftAction: 'send',
  message: message ?? '',
  cabinetEntryId: cabinetEntryId ?? '',
  orderId,
  name,
  quantity,
  price,
  coOwnerName: extraFields?.coOwnerName,
});

/** Gives the role what the user has bought: a message for each gift, and one answer to all. */
export async function takeGifts({ chat, contact, handleGenerate }: Receiver): Promise<void> {
  const params = store.get(giftParamsAtom);
  if (!params?.items?.length || !params.contactId || !params.orderId || !contact) return;
  const isOwn = params.contactId === chat.chatId;
  // Gifts for a role whose chat is closed stand in its cabinet only.
  if (!isOwn && isChatOpen(params.contactId)) return;
  store.set(giftParamsAtom, null);
  if (!isOwn) return;
  for (const item of params.items) {
    const content = JSON.stringify(toGiftMessage(params, item));
    addMessage(chat, { content, type: MessageType.Gift, contact });
  }
  await handleGenerate();
}
