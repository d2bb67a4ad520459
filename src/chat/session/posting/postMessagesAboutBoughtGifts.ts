import { MessageType } from '@/ai';
import { giftParamsAtom } from '@/core/state';
import type { GiftMessageContent, GiftParams, GiftParamsItem } from '@/model';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';
import { dequeueItemsOfLoadedContacts } from './dequeueItemsOfLoadedContacts';

const toGiftMessage = (
  { orderId, message }: GiftParams,
  { id, code, name, quantity, price, cabinetEntryId, extraFields }: GiftParamsItem,
): GiftMessageContent => ({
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

/**
 * Posts one message for each gift that the user has bought. A role that gets several gifts replies
 * only once.
 */
export function postMessagesAboutBoughtGifts(): void {
  const giftsToPost = dequeueItemsOfLoadedContacts(giftParamsAtom);
  for (const chatId of new Set(giftsToPost.map(({ contactId }) => contactId))) {
    void postGifts(
      chatId,
      giftsToPost.filter(({ contactId }) => contactId === chatId),
    );
  }
}

async function postGifts(chatId: string, bought: GiftParams[]): Promise<void> {
  const contents = bought.flatMap((gifts) =>
    gifts.items.map((item) => JSON.stringify(toGiftMessage(gifts, item))),
  );
  if (contents.length === 0) return;
  // The gifts are no longer in `giftParamsAtom`, but they cannot get lost: `sendUserMessagesToChat`
  // puts their messages into the offline queue before it returns.
  const { stored } = sendUserMessagesToChat(chatId, contents, { type: MessageType.Gift });
  const isStored = await stored;
  if (isStored) bought.forEach(({ onStored }) => onStored?.());
}
