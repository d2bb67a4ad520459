import { createMessage, MessageType } from '@/ai';
import { giftParamsAtom, store } from '@/core/state';
import type { GiftMessageAction, GiftParams, GiftParamsItem, LocalMessage } from '@/model';
import { isChatOpen, type OpenChat } from '../OpenChat';
import { storeMessages } from '../sending/storeMessages';
import { trackSendMessage } from '../sending/trackSendMessage';
import { syncMultipleMessages } from '../sending/uploads';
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
export async function takeGifts(receiver: Receiver): Promise<void> {
  const { chat, contact, handleGenerate } = receiver;
  const waiting = store.get(giftParamsAtom) ?? [];
  const isOwn = ({ contactId }: GiftParams) => contactId === chat.chatId;
  // Gifts for a role whose chat is closed stand in its cabinet only.
  const left = waiting.filter((gifts) => !isOwn(gifts) && isChatOpen(gifts.contactId));
  if (!contact || left.length === waiting.length) return;
  store.set(giftParamsAtom, null);
  left.forEach((gifts) => store.set(giftParamsAtom, gifts));

  const actions = waiting
    .filter(isOwn)
    .flatMap((gifts) => gifts.items.map((item) => toGiftMessage(gifts, item)));
  if (actions.length === 0) return;
  addGiftMessages(receiver, actions);
  await handleGenerate();
}

/** A full cart is a hundred messages, which are shown, stored and uploaded together. */
function addGiftMessages({ chat, contact }: Receiver, actions: GiftMessageAction[]): void {
  const { messages, unreadMessageIds } = chat.getView();
  // What they follow may come from a device whose clock is ahead.
  const firstTime = Math.max(Date.now(), (messages.at(-1)?.createdAt ?? 0) + 1);
  const added = actions.map((action, place): LocalMessage => ({
    ...createMessage('user', JSON.stringify(action), {
      blockedWhenSent: contact?.blocked ?? false,
      syncStatus: 'pending',
    }),
    createdAt: firstTime + place,
  }));
  chat.change({
    messages: [...messages, ...added],
    unreadMessageIds: [...unreadMessageIds, ...added.map(({ id }) => id)],
  });
  void storeAndUpload(chat, added);
  added.forEach((message) => trackSendMessage(message, MessageType.Gift, contact));
}

/** One request takes a part of a full cart, and the next one follows while they get through. */
async function storeAndUpload(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  if (!(await storeMessages(chat, messages))) return;
  let before = -1;
  let count = 0;
  while (count > before && count < messages.length) {
    before = count;
    count = (await syncMultipleMessages(chat, messages)).successCount;
  }
}
