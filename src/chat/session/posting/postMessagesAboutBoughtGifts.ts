import { MessageType } from '@/ai';
import type { GiftMessageContent, GiftParams, GiftParamsItem } from '@/model';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';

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
export function postMessagesAboutBoughtGifts(purchases: GiftParams[]): void {
  const roleIds = new Set(purchases.map(({ contactId }) => contactId));
  for (const roleId of roleIds) {
    void postGifts(
      roleId,
      purchases.filter(({ contactId }) => contactId === roleId),
    );
  }
}

async function postGifts(roleId: string, purchases: GiftParams[]): Promise<void> {
  const contents = purchases.flatMap((purchase) =>
    purchase.items.map((gift) => JSON.stringify(toGiftMessage(purchase, gift))),
  );
  if (contents.length === 0) return;
  const { stored } = sendUserMessagesToChat(roleId, contents, { type: MessageType.Gift });
  const isStored = await stored;
  // If the messages could not be stored, the gift shop keeps the order, and later checks whether
  // the chat has the gifts.
  if (isStored) purchases.forEach(({ onStored }) => onStored?.());
}
