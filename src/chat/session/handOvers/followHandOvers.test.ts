import { abortSession, appEvents, EVENTS } from '@/core/events';
import {
  callParamsAtom,
  getContacts,
  giftParamsAtom,
  redPacketParamsAtom,
  setContacts,
  store,
  transferParamsAtom,
} from '@/core/state';
import {
  readContent,
  type CallParams,
  type GiftParams,
  type LocalMessage,
  type RedPacketAction,
  type RedPacketParams,
  type TransferAction,
} from '@/model';
import { MessageRepository } from '@/store';
import { OfflineQueue } from '@/store/sync';
import { boundContact } from '@/store/sync/testing';
import { loadChat } from '../reading/loadChat';
import { loadMore } from '../reading/paging';
import { claimDueReplies, readDueReplies } from '../replies/dueReplies';
import { ChatServer, openChat, range, startChatAccount, textsAt } from '../testing';
import { followHandOvers } from './followHandOvers';
import { setRememberCall } from './takeCall';
import { getUnrememberedCalls, keepCall } from './unrememberedCalls';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
// The phones' preset gives every message the same id.
jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));

const purchase = (orderId: string, count: number, changes: Partial<GiftParams> = {}) => ({
  contactId: 'chat',
  orderId,
  message: 'for you',
  items: Array.from({ length: count }, () => ({
    ...{ id: 'heart', code: 'heart', name: 'Heart' },
    ...{ quantity: 1, price: 5 },
  })),
  ...changes,
});
const transferAction: TransferAction = {
  type: 'transfer',
  id: 't',
  amount: 100,
  status: 'pending',
  receiverRoleId: 'chat',
};
const packetAction = { type: 'red_packet', id: 'p', amount: 1 } as RedPacketAction;
const packet = {
  ...textsAt([5])[0]!,
  id: 'packet',
  role: 'assistant' as const,
  content: JSON.stringify(packetAction),
};
const claimed: RedPacketParams = {
  contactId: 'chat',
  updatedOriginalMessage: packet,
  redPacketAction: { ...packetAction, status: 'claimed' },
};
const call: CallParams = {
  contactId: 'chat',
  callRecordAction: {
    ...{ type: 'call_record', status: 'cancelled', endedAt: 1 },
    ...{ durationSec: 0, durationText: '00:00' },
  },
};

const settle = () => new Promise((resolve) => setTimeout(resolve, 300));
const getQueued = () => OfflineQueue.getQueue().filter(({ type }) => type === 'send');
const typesOf = (messages: LocalMessage[]) =>
  messages.map(({ content }) => readContent(content).type);

let server: ChatServer;
let stop = () => {};
beforeEach(async () => {
  server = new ChatServer();
  await startChatAccount();
  stop = followHandOvers();
});
afterEach(() => stop());

it.each<[string, () => void, string[], number]>([
  [
    'gifts',
    () => store.set(giftParamsAtom, purchase('o', 3)),
    ['gift', 'gift', 'gift', 'gift', 'gift', 'gift'],
    1,
  ],
  ['a transfer', () => store.set(transferParamsAtom, { transferAction }), ['transfer'], 1],
  [
    'a claimed red packet',
    () => store.set(redPacketParamsAtom, claimed),
    ['red_packet', 'red_packet'],
    1,
  ],
  ['a call', () => store.set(callParamsAtom, call), ['call_record', 'call_record'], 0],
])('brings %s to a closed chat, which answers when it opens', async (_, handOver, types, due) => {
  handOver();
  // Nothing of it is in memory only.
  expect(getQueued().length).toBeGreaterThan(0);
  // Only a transfer bears a name of its own, by which a second one is known.
  handOver();
  await settle();
  const stored = await MessageRepository.getMessages('chat');
  expect(typesOf(stored)).toEqual(types);
  expect(server.arrivedIds).toHaveLength(types.length);
  expect(getQueued()).toEqual([]);
  expect(getContacts()[0]).toMatchObject({
    lastMessageRole: 'user',
    lastMessageTime: stored.at(-1)!.createdAt,
  });

  const chat = openChat();
  await loadChat(chat);
  await readDueReplies();
  const { messages } = chat.getView();
  expect(messages).toHaveLength(types.length);
  expect(claimDueReplies('chat', messages)).toHaveLength(due);
  expect(claimDueReplies('chat', messages)).toHaveLength(0);
  chat.close();
});

it('tells the list of chats at once, since a reload that ends a call ends the open chat too', () => {
  const chat = openChat();
  store.set(callParamsAtom, call);
  expect(getContacts()[0]).toMatchObject({ lastMessageType: 'call_record' });
  chat.close();
});

it("keeps the answer to a role's transfer whole, whatever ends the app in the next moment", async () => {
  const question = { ...packet, content: JSON.stringify(transferAction) };
  await MessageRepository.insert('chat', question);
  const answer: TransferAction = { ...transferAction, status: 'received' };
  store.set(transferParamsAtom, {
    transferAction: answer,
    updatedOriginalMessage: { ...question, content: JSON.stringify(answer) },
  });
  expect(OfflineQueue.getQueue().map(({ type }) => type)).toEqual(['send', 'edit']);
  await settle();
  const stored = await MessageRepository.getMessages('chat');
  expect(stored.map(({ content }) => readContent(content))).toEqual([answer, answer]);
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it('keeps what was said in a call until the role remembers it, through a restart too', async () => {
  const talk: CallParams = {
    ...call,
    callRecordAction: { ...call.callRecordAction, status: 'connected', endedAt: Date.now() },
    transcriptText: 'You: I have a dog',
  };
  // What an earlier start has left.
  keepCall({ messageId: 'earlier', params: talk });
  const ends: (() => void)[] = [];
  const remember = jest.fn(
    (_chat: object, _call: CallParams, onStored: () => void) =>
      new Promise<boolean>((resolve) => {
        ends.push(() => {
          onStored();
          resolve(true);
        });
      }),
  );
  setRememberCall(remember);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  store.set(callParamsAtom, talk);
  // Whoever closes the app now loses nothing.
  expect(getUnrememberedCalls()).toHaveLength(2);
  await settle();
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(remember.mock.calls.map(([, params]) => params)).toEqual([talk, talk]);
  expect(getUnrememberedCalls()).toHaveLength(2);

  ends.forEach((end) => end());
  expect(getUnrememberedCalls()).toEqual([]);
  await settle();
  const [record] = await MessageRepository.getMessages('chat');
  expect(readContent(record!.content)).toMatchObject({ type: 'call_record', memorySynced: true });
});

it('shows a full cart on the uppermost screen of the chat, and uploads it in few requests', async () => {
  await MessageRepository.insertBatch('chat', textsAt(range(1, 60)));
  const below = openChat();
  const above = openChat('m5');
  await Promise.all([loadChat(below), loadChat(above)]);
  server.requests.length = 0;
  const onStored = jest.fn();
  store.set(giftParamsAtom, purchase('o', 99, { onStored }));
  expect(typesOf(above.getView().messages)).toEqual(Array<string>(99).fill('gift'));
  expect(onStored).not.toHaveBeenCalled();
  await settle();
  expect(onStored).toHaveBeenCalledTimes(1);
  expect(server.arrivedIds).toHaveLength(99);
  expect(server.requests.filter(({ method }) => method !== 'GET').length).toBeLessThan(5);
  // They follow the newest messages, and not the old ones that were on screen.
  await loadMore(above);
  expect(above.getView().messages.slice(0, -99).at(-1)?.id).toBe('m60');

  above.close();
  below.close();
});

it('shows gifts in a chat that opens while they are being stored', async () => {
  store.set(giftParamsAtom, purchase('o', 2));
  const chat = openChat();
  await loadChat(chat);
  await settle();
  expect(chat.getView().messages).toHaveLength(2);
  chat.close();
});

it('keeps gifts for a role that the device has yet to load', async () => {
  const chat = openChat();
  store.set(giftParamsAtom, purchase('o', 1, { contactId: 'new' }));
  store.set(giftParamsAtom, purchase('o', 2));
  setContacts((roles) => [...roles, boundContact('new')]);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(chat.getView().messages).toHaveLength(2);
  expect(await MessageRepository.getCount('new')).toBe(1);
  expect(store.get(giftParamsAtom)).toBeNull();
  chat.close();
});

it('does not call gifts stored when the user has signed out meanwhile', async () => {
  const onStored = jest.fn();
  store.set(giftParamsAtom, purchase('o', 1, { onStored }));
  abortSession();
  await settle();
  expect(onStored).not.toHaveBeenCalled();
  expect(server.arrivedIds).toEqual([]);
});
