import { MessageType } from '@/ai';
import { giftParamsAtom } from '@/core/state';
import type { GiftMessageAction, GiftParams, GiftParamsItem } from '@/model';
import { postToChat } from '../sending/postToChat';
import { takeForKnownRoles } from './takeForKnownRoles';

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

/** Gives roles what the user has bought: a message for each gift, and one answer to all. */
export function takeGifts(): void {
  const given = takeForKnownRoles(giftParamsAtom);
  for (const chatId of new Set(given.map(({ contactId }) => contactId))) {
    void give(
      chatId,
      given.filter(({ contactId }) => contactId === chatId),
    );
  }
}

async function give(chatId: string, bought: GiftParams[]): Promise<void> {
  const contents = bought.flatMap((gifts) =>
    gifts.items.map((item) => JSON.stringify(toGiftMessage(gifts, item))),
  );
  if (contents.length === 0) return;
  const { stored } = postToChat(chatId, contents, { type: MessageType.Gift });
  if (await stored) bought.forEach(({ onStored }) => onStored?.());
}
