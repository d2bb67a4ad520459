/*
 * Runs the posting of gifts, transfers, red packets and calls from end to end. A test writes an
 * item to an atom, which starts the posting synchronously, and then checks the chat view, the
 * message database, the offline queue, the fake server and the stored call memories. Checks placed
 * before `settle` cover what must be true at once, in case the app closes; checks after it cover
 * the background work. The setup signs in before the posting starts, and the listeners are removed
 * after each test so that they cannot react to the next one.
 */
import { addRoleMemory } from '@/ai';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import {
  atomStore,
  callParamsAtom,
  getContacts,
  giftParamsAtom,
  redPacketParamsAtom,
  setContacts,
  transferParamsAtom,
} from '@/core/state';
import {
  parseMessageContent,
  type EndedCall,
  type GiftParams,
  type LocalMessage,
  type RedPacketMessageContent,
  type RedPacketUpdate,
  type TransferMessageContent,
} from '@/model';
import { storeRoleMemories } from '@/roles/memorySync';
import { MessageRepository } from '@/store';
import { OfflineQueue } from '@/store/sync';
import { createContact } from '@/store/sync/testing';
import { loadChat } from '../reading/loadChat';
import { loadMore } from '../reading/loadMore';
import { loadPendingReplies } from '../replies/pendingReplies';
import { getDueReplies } from '../replies/replyAttempts';
import {
  createUserMessagesWithTimes,
  openTestChat,
  PagedFakeChatServer,
  range,
  signInWithTestChat,
} from '../testing';
import { addPendingCallMemory, getPendingCallMemories } from './pendingCallMemories';
import { startPostingGiftAndCallMessages } from './startPostingGiftAndCallMessages';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/ai/pipeline/effects/addRoleMemory', () => ({ addRoleMemory: jest.fn() }));
// A fixed summary lets a test recognise the memory text that reaches `addRoleMemory`.
jest.mock('../../summary/getVoiceChatSummary', () => ({
  getVoiceChatSummary: async () => 'You talked about a dog',
}));
// jest-expo's mock of `getRandomValues` leaves all bytes at 0, so all messages would get the same
// id.
jest.mock('@/platform/ids', () => ({
  // The module is required inside the factory because jest moves `jest.mock` calls above the
  // imports.
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));

/**
 * Each of the `count` gifts becomes its own message, even though their ids are equal. `changes`
 * comes last, so it can replace the role or add `onStored`.
 */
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
/**
 * `receiverRoleId` is what links the transfer to the loaded role. Without an answered message, its
 * duplicate key is `t:send`.
 */
const transferAction: TransferMessageContent = {
  type: 'transfer',
  id: 't',
  amount: 100,
  status: 'pending',
  receiverRoleId: 'chat',
};
const packetAction = { type: 'red_packet', id: 'p', amount: 1 } as RedPacketMessageContent;
/**
 * The red packet as a message from the role. It is not inserted into the database here, so the
 * tests that use `claimed` find just the user's new messages there.
 */
const packet = {
  ...createUserMessagesWithTimes([5])[0]!,
  id: 'packet',
  role: 'assistant' as const,
  content: JSON.stringify(packetAction),
};
const claimed: RedPacketUpdate = {
  contactId: 'chat',
  updatedOriginalMessage: packet,
  redPacketAction: { ...packetAction, status: 'claimed' },
};
/**
 * A cancelled call gets a message but no memory, so it needs no transcript, and its very old
 * `endedAt` does not matter.
 */
const call: EndedCall = {
  contactId: 'chat',
  callRecordAction: {
    ...{ type: 'call_record', status: 'cancelled', endedAt: 1 },
    ...{ durationSec: 0, durationText: '00:00' },
  },
};

/**
 * Posting returns no promise to wait for, so the tests give the storing and uploading a fixed time
 * to finish.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 300));
const getQueued = () => OfflineQueue.getQueue().filter(({ type }) => type === 'send');
const typesOf = (messages: LocalMessage[]) =>
  messages.map(({ content }) => parseMessageContent(content).type);

let server: PagedFakeChatServer;
/**
 * Starts as an empty function so that `afterEach` can run even if the first setup fails before the
 * posting has started.
 */
let stop = () => {};
beforeEach(async () => {
  server = new PagedFakeChatServer();
  await signInWithTestChat();
  stop = startPostingGiftAndCallMessages();
});
afterEach(() => stop());

// Each row holds a name, the hand-over, the message types expected after two hand-overs, and the
// number of replies due. Three gifts handed over twice give 6 messages but 1 due reply. The second
// transfer has the same key, so 1 message remains. Calls are posted with `owesReply: false`, so 0
// replies are due.
it.each<[string, () => void, string[], number]>([
  [
    'gifts',
    () => atomStore.set(giftParamsAtom, purchase('o', 3)),
    ['gift', 'gift', 'gift', 'gift', 'gift', 'gift'],
    1,
  ],
  ['a transfer', () => atomStore.set(transferParamsAtom, { transferAction }), ['transfer'], 1],
  [
    'a claimed red packet',
    () => atomStore.set(redPacketParamsAtom, claimed),
    ['red_packet', 'red_packet'],
    1,
  ],
  ['a call', () => atomStore.set(callParamsAtom, call), ['call_record', 'call_record'], 0],
])(
  'posts %s to a closed chat, and requests the reply when the chat opens',
  async (_, handOver, types, due) => {
    handOver();
    // The messages must already be in the offline queue, so that a crash cannot lose them.
    expect(getQueued().length).toBeGreaterThan(0);
    // Pass the same items again. The app must post them again as new messages. Only a transfer must
    // be ignored, because the app posts each transfer only once.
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

    // The chat is opened only now, so the due reply must come from stored data and not from a
    // controller that a screen kept open.
    const chat = openTestChat();
    await loadChat(chat);
    await loadPendingReplies('chat');
    const { messages } = chat.getView();
    expect(messages).toHaveLength(types.length);
    expect(getDueReplies('chat', messages)).toHaveLength(due);
    chat.close();
  },
);

// There is no waiting here on purpose: the role must be updated before the write to the atom
// returns.
it('updates the chat list immediately, in case the page reloads after a call', () => {
  const chat = openTestChat();
  atomStore.set(callParamsAtom, call);
  expect(getContacts()[0]).toMatchObject({ lastMessageType: 'call_record' });
  chat.close();
});

it('stores both parts of the response to a transfer before the app can be closed', async () => {
  const question = { ...packet, content: JSON.stringify(transferAction) };
  await MessageRepository.insert('chat', question);
  const answer: TransferMessageContent = { ...transferAction, status: 'received' };
  atomStore.set(transferParamsAtom, {
    transferAction: answer,
    updatedOriginalMessage: { ...question, content: JSON.stringify(answer) },
  });
  // The send is the user's new message, and the edit changes the role's original message. That is
  // why the database later holds the same answer twice.
  expect(OfflineQueue.getQueue().map(({ type }) => type)).toEqual(['send', 'edit']);
  await settle();
  const stored = await MessageRepository.getMessages('chat');
  expect(stored.map(({ content }) => parseMessageContent(content))).toEqual([answer, answer]);
  expect(OfflineQueue.getQueue()).toEqual([]);
});

/**
 * `endedAt` must be recent, because stored calls older than 30 days are filtered out when they are
 * read.
 */
const talk: EndedCall = {
  ...call,
  callRecordAction: { ...call.callRecordAction, status: 'connected', endedAt: Date.now() },
  transcriptText: 'You: I have a dog',
};

it("keeps a call's transcript until the role has a memory of it, also after a restart", async () => {
  const ends: (() => void)[] = [];
  const addMemory = jest.mocked(addRoleMemory).mockImplementation(
    (_content, _role, onStored) =>
      new Promise((resolve) => {
        // Keeps the write open until the test ends it. Then the device stores the memory first,
        // and the server confirms it afterwards.
        ends.push(() => {
          onStored?.();
          resolve('sent');
        });
      }),
  );
  // Simulate a restart after an earlier call that the role does not remember yet, because the app
  // was closed too early. The contacts and the database are ready before the posting starts.
  stop();
  addPendingCallMemory({ messageId: 'earlier', params: talk });
  stop = startPostingGiftAndCallMessages();
  await settle();
  expect(addMemory).toHaveBeenCalledTimes(1);
  atomStore.set(callParamsAtom, talk);
  // Both calls stay stored until the role remembers them, so that a restart of the app does not
  // lose them.
  expect(getPendingCallMemories()).toHaveLength(2);
  await settle();
  // Makes the app look for missing memories again while both writes are still open. The count must
  // stay at two, or a role would remember one call twice.
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(addMemory.mock.calls.map(([content]) => content)).toEqual([
    'You talked about a dog',
    'You talked about a dog',
  ]);
  expect(getPendingCallMemories()).toHaveLength(2);

  ends.forEach((end) => end());
  // `onStored` runs synchronously, so the transcripts are gone at once. The entries themselves
  // stay until the call's message has been marked.
  expect(getPendingCallMemories().some(({ params }) => params.transcriptText)).toBe(false);
  await settle();
  expect(getPendingCallMemories()).toEqual([]);
  const [record] = await MessageRepository.getMessages('chat');
  expect(parseMessageContent(record!.content)).toMatchObject({
    type: 'call_record',
    memorySynced: true,
  });
});

it('says that a call was synced, even if the server gets the memory only later', async () => {
  const [role] = getContacts();
  const memory = { content: 'You talked about a dog', clientMemoryId: 'memory' };
  // The reset drops the calls and the implementation left by the previous test, so the final count
  // covers this test alone.
  const addMemory = jest
    .mocked(addRoleMemory)
    .mockReset()
    .mockImplementation(async (_content, _role, onStored) => {
      storeRoleMemories(role!, [memory]);
      onStored?.();
      return 'storedOnDevice';
    });
  atomStore.set(callParamsAtom, talk);
  await settle();
  const readRecord = async () => {
    const [record] = await MessageRepository.getMessages('chat');
    return parseMessageContent(record!.content);
  };
  expect(await readRecord()).not.toHaveProperty('memorySynced');

  // The same `clientMemoryId` now comes with an `id`, which is how the app recognises that the
  // server has the memory.
  storeRoleMemories(role!, [{ ...memory, id: 'id on the server' }]);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(await readRecord()).toHaveProperty('memorySynced', true);
  expect(getPendingCallMemories()).toEqual([]);
  // The second pass must only mark the message. The device already had the memory, so writing it
  // again would create a duplicate.
  expect(addMemory).toHaveBeenCalledTimes(1);
});

it('shows many gifts on the upper screen of the chat, and uploads them in few requests', async () => {
  await MessageRepository.insertBatch('chat', createUserMessagesWithTimes(range(1, 60)));
  const below = openTestChat();
  const above = openTestChat('m5');
  await Promise.all([loadChat(below), loadChat(above)]);
  // Forgets the requests made while loading, so that the limit below applies to the gifts.
  server.requests.length = 0;
  const onStored = jest.fn();
  atomStore.set(giftParamsAtom, purchase('o', 99, { onStored }));
  // The upper screen was opened at the old message `m5`, yet it must switch to the newest messages
  // immediately and show nothing but the gifts.
  expect(typesOf(above.getView().messages)).toEqual(Array<string>(99).fill('gift'));
  expect(onStored).not.toHaveBeenCalled();
  await settle();
  // All 99 gifts belong to one purchase, and `onStored` is called per purchase, not per gift.
  expect(onStored).toHaveBeenCalledTimes(1);
  expect(server.arrivedIds).toHaveLength(99);
  expect(server.requests.filter(({ method }) => method !== 'GET').length).toBeLessThan(5);
  // "m60" was the newest message before the 99 gifts, so it must be directly above them.
  await loadMore(above);
  expect(above.getView().messages.slice(0, -99).at(-1)?.id).toBe('m60');

  above.close();
  below.close();
});

it('shows gifts in a chat that opens while they are being stored', async () => {
  atomStore.set(giftParamsAtom, purchase('o', 2));
  const chat = openTestChat();
  await loadChat(chat);
  await settle();
  // Two means that no gift is missing and that none appears both from memory and from the
  // database.
  expect(chat.getView().messages).toHaveLength(2);
  chat.close();
});

it('keeps gifts for a role that is not loaded yet', async () => {
  const chat = openTestChat();
  atomStore.set(giftParamsAtom, purchase('o', 1, { contactId: 'new' }));
  // The second write takes the two gifts for the loaded role out of the queue and puts the one for
  // `new` back, where it waits for the event below.
  atomStore.set(giftParamsAtom, purchase('o', 2));
  setContacts((roles) => [...roles, createContact('new')]);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(chat.getView().messages).toHaveLength(2);
  expect(await MessageRepository.getCount('new')).toBe(1);
  expect(atomStore.get(giftParamsAtom)).toBeNull();
  chat.close();
});

it('does not report gifts as stored if the user has signed out meanwhile', async () => {
  const onStored = jest.fn();
  atomStore.set(giftParamsAtom, purchase('o', 1, { onStored }));
  // Signing out directly after the hand-over interrupts the storing. Without the report, the gift
  // shop keeps the order.
  abortAllRunningTasksOfSession();
  await settle();
  expect(onStored).not.toHaveBeenCalled();
  expect(server.arrivedIds).toEqual([]);
});
