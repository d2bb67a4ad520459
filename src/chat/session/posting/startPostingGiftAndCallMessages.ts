import type { PrimitiveAtom } from 'jotai';
import { EVENTS, listenToEvent } from '@/core/events';
import {
  atomStore,
  callParamsAtom,
  getContacts,
  giftParamsAtom,
  redPacketParamsAtom,
  transferParamsAtom,
} from '@/core/state';
import type { Contact } from '@/model';
import { dequeueItemsOfLoadedContacts } from './dequeueItemsOfLoadedContacts';
import { postMessagesAboutBoughtGifts } from './postMessagesAboutBoughtGifts';
import { postMessagesAboutEndedCalls } from './postMessagesAboutEndedCalls';
import {
  postMessageAboutClaimedRedPacket,
  postMessageAboutMoneyTransfer,
} from './postMoneyMessages';
import { startWritingCallMemories } from './startWritingCallMemories';

/**
 * Other screens store gifts, transfers, red packets and calls in these atoms. `postNewItems` removes
 * them, and adds messages about them to the chats.
 */
const ITEM_ATOMS = [giftParamsAtom, transferParamsAtom, redPacketParamsAtom, callParamsAtom];

/** Posts the items whose roles are loaded. All other items stay in their atoms. */
function postNewItems(): void {
  postMessagesAboutBoughtGifts(dequeueItemsOfLoadedContacts(giftParamsAtom));
  postItemOfLoadedContact(
    transferParamsAtom,
    ({ transferAction }) => [transferAction.receiverRoleId, transferAction.transferRoleId],
    postMessageAboutMoneyTransfer,
  );
  postItemOfLoadedContact(
    redPacketParamsAtom,
    ({ contactId }) => [contactId],
    postMessageAboutClaimedRedPacket,
  );
  postMessagesAboutEndedCalls(dequeueItemsOfLoadedContacts(callParamsAtom));
}

function postItemOfLoadedContact<Item>(
  itemAtom: PrimitiveAtom<Item | null>,
  getRoleIds: (item: Item) => (string | undefined)[],
  post: (item: Item, role: Contact) => void,
): void {
  const item = atomStore.get(itemAtom);
  if (!item) return;
  const roleIds = getRoleIds(item);
  const role = getContacts().find(({ id }) => roleIds.includes(id));
  if (!role) return;
  atomStore.set(itemAtom, null);
  post(item, role);
}

/**
 * Posts gifts, transfers, red packets and calls from other screens to their chats, even if these
 * chats are closed. Returns a function that stops listening.
 */
export function startPostingGiftAndCallMessages(): () => void {
  const stopFunctions = [
    ...ITEM_ATOMS.map((itemAtom) => atomStore.sub(itemAtom, postNewItems)),
    listenToEvent(EVENTS.CONTACTS_INITIALIZED, postNewItems),
    startWritingCallMemories(),
  ];
  // Other screens may have stored items before this function was called.
  postNewItems();
  return () => stopFunctions.forEach((stop) => stop());
}
