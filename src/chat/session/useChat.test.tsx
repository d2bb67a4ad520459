import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import {
  messageIdsWithRunningUpload,
  useAIGeneration,
  type GenerateOptions,
  type MessageRecalledByUserEvent,
  type ReplyInputForOpenChat,
  type ReplyOutcome,
} from '@/ai';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import {
  atomStore,
  callParamsAtom,
  getContacts,
  giftParamsAtom,
  redPacketParamsAtom,
  setContacts,
  STORAGE_KEYS,
  SyncStorage,
  transferParamsAtom,
} from '@/core/state';
import {
  parseMessageContent,
  type EndedCall,
  type GiftParams,
  type LocalMessage,
  type RedPacketMessageContent,
  type TransferMessageContent,
} from '@/model';
import { addUnreadCount, getUnreadCount } from '@/roles/unread';
import { MessageRepository } from '@/store';
import { useChat } from '.';
import { startPostingGiftAndCallMessages } from './posting/startPostingGiftAndCallMessages';
import { preloadNewestMessages } from './reading/preloadedMessages';
import {
  createUserMessagesWithTimes,
  PagedFakeChatServer,
  range,
  signInWithTestChat,
} from './testing';
import { useUploadUnsentTexts } from './sending/unsentTexts';

jest.mock('expo-router', () => ({ usePathname: () => '/chat' }));
jest.mock('@/platform/audio', () => jest.requireActual('@/platform/audio/soundPaths'));
// jest-expo's mock of `getRandomValues` leaves all bytes at 0, so all messages would get the same
// id.
jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
  runInBackground: (work: Promise<unknown>) => void work.catch(() => undefined),
  setSentryUser: jest.fn(),
}));
/**
 * Tests add promises here to delay the moderation of texts: each check waits for the next promise.
 */
const mockChecks: Promise<void>[] = [];
jest.mock('@/core/moderation', () => ({
  async checkText() {
    await mockChecks.shift();
    return { isApproved: true, hint: [] };
  },
}));
jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), useAIGeneration: jest.fn() }));

const mockNetwork = { connected: true, listeners: new Set<(connected: boolean) => void>() };
jest.mock('@/platform/network/connection', () => ({
  isConnected: async () => mockNetwork.connected,
  subscribeToConnectionChanges: (listener: (connected: boolean) => void) => {
    mockNetwork.listeners.add(listener);
    return () => mockNetwork.listeners.delete(listener);
  },
}));

const setNetwork = (connected: boolean) =>
  act(async () => {
    mockNetwork.connected = connected;
    mockNetwork.listeners.forEach((listener) => listener(connected));
  });

queryClient.setDefaultOptions({ queries: { retry: false } });
afterEach(() => queryClient.clear());

const replied: ReplyOutcome = { kind: 'replied' };
const handleGenerate = jest.fn(async (_?: GenerateOptions): Promise<ReplyOutcome> => replied);
const generateAnew = jest.fn(async () => undefined);
const handleRecallReaction = jest.fn(
  async (_: MessageRecalledByUserEvent): Promise<ReplyOutcome> => replied,
);
let server: PagedFakeChatServer;
let pipeline: ReplyInputForOpenChat;

let leaveHandOvers: () => void;
afterEach(() => leaveHandOvers());

beforeEach(async () => {
  server = new PagedFakeChatServer();
  // Let the balance request fail, since an unknown balance must not prevent sending.
  server.getFault = ({ path }) => (path.endsWith('/assets/detail') ? 'down' : null);
  await signInWithTestChat();
  leaveHandOvers = startPostingGiftAndCallMessages();
  await setNetwork(true);
  handleGenerate.mockReset().mockResolvedValue(replied);
  const generation = {
    handleGenerate,
    handleGenerateFixedRedPacket: jest.fn(),
    handleRecallReaction,
    retryMessage: generateAnew,
    clearErrorMsg: jest.fn(),
    errorMsg: null,
    auditErrorMsg: null,
    hasRetryFailed: false,
  };
  jest.mocked(useAIGeneration).mockImplementation((input) => {
    pipeline = input;
    return generation;
  });
});

const Wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

async function open(firstId = 'chat', initialMessageId?: string) {
  const prepareContactForPrompt = async () => undefined;
  const chat = renderHook(
    ({ chatId }: { chatId: string }) =>
      useChat({ chatId, initialMessageId, prepareContactForPrompt }),
    { wrapper: Wrapper, initialProps: { chatId: firstId } },
  );
  await waitFor(() => expect(chat.result.current.isInitialLoading).toBe(false));
  return chat;
}

const statuses = (chat: { result: { current: ReturnType<typeof useChat> } }) =>
  chat.result.current.messages.map(({ syncStatus }) => syncStatus);

it('uploads offline messages when the network returns, and gets one reply', async () => {
  const chat = await open();
  await setNetwork(false);
  await act(async () => {
    chat.result.current.handleSubmit('one');
    chat.result.current.handleSendTap({ type: 'tap', suffix: '' });
    chat.result.current.handleSubmit('two');
  });
  expect(statuses(chat)).toEqual(['local', 'pending', 'local']);
  expect(handleGenerate).not.toHaveBeenCalled();

  await setNetwork(true);
  await waitFor(() => expect(statuses(chat)).toEqual(['synced', 'synced', 'synced']));
  expect(server.arrivedIds).toHaveLength(3);
  expect(handleGenerate).toHaveBeenCalledTimes(1);
  await setNetwork(false);
  await setNetwork(true);
  expect(handleGenerate).toHaveBeenCalledTimes(1);
});

it('gets one reply to offline messages, even if the last one needs no moderation', async () => {
  const chat = await open();
  await setNetwork(false);
  await act(async () => {
    chat.result.current.handleSubmit('one');
    chat.result.current.handleSendTap({ type: 'tap', suffix: '' });
  });
  await setNetwork(true);
  await waitFor(() => expect(statuses(chat)).toEqual(['synced', 'synced']));
  expect(handleGenerate).toHaveBeenCalledTimes(1);
  const lastId = chat.result.current.messages.at(-1)!.id;
  expect(handleGenerate).toHaveBeenCalledWith(expect.objectContaining({ questionId: lastId }));
});

it('gets one reply to each of two messages whose moderation ends at the same time', async () => {
  const chat = await open();
  let endCheck = () => {};
  mockChecks.push(new Promise((resolve) => (endCheck = resolve)));
  await act(async () => {
    chat.result.current.handleSubmit('one');
    chat.result.current.handleSubmit('two');
    await new Promise((resolve) => setTimeout(resolve, 30));
    endCheck();
  });
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  const asked = handleGenerate.mock.calls.map(
    ([options]) => options?.allMsgs?.find(({ id }) => id === options.questionId)?.content,
  );
  expect(asked).toEqual(['one', 'two']);
});

it('continues an interrupted reply with the same job, key and red packet', async () => {
  queryClient.setQueryData([queryKeys.redPacketActivity], [{ id: 'luck', type: 'random' }]);
  const random = jest.spyOn(Math, 'random').mockReturnValue(0);
  const chat = await open();
  handleGenerate.mockImplementationOnce(async (options) => {
    options?.onJob?.('submitted', 'job');
    await setNetwork(false);
    return { kind: 'offline' };
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  // The user sees no failure, since the app retries when the network returns.
  expect(handleGenerate.mock.lastCall![0]).toMatchObject({ isRetriedWhenOnline: true });
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  expect(handleGenerate).toHaveBeenLastCalledWith(expect.objectContaining({ jobId: 'job' }));
  const keys = handleGenerate.mock.calls.map(([options]) => options?.idempotencyKey);
  expect(keys).toEqual([expect.any(String), keys[0]]);
  const packets = handleGenerate.mock.calls.map(([options]) => options?.redPacketActivityId);
  expect(packets).toEqual(['luck', 'luck']);
  await setNetwork(false);
  await setNetwork(true);
  expect(handleGenerate).toHaveBeenCalledTimes(2);
  random.mockRestore();
});

it.each([
  ['"Try again" uses the same key if the order got no response', 'ordered', 'tryAgain', true],
  [
    'a new request does, too, after the user has closed the failure',
    'ordered',
    'retryMessage',
    true,
  ],
  ['"Try again" uses a new key if the order was refused', 'ended', 'tryAgain', false],
] as const)('%s', async (_, state, press, isSame) => {
  const chat = await open();
  handleGenerate.mockImplementation(async (options) => {
    options?.onJob?.(state);
    return { kind: 'failed', jobState: state };
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(statuses(chat)).toEqual(['synced']));
  await act(() => new Promise((resolve) => setTimeout(resolve, 60)));
  // The failed reply must not be requested again while the chat shows "Try again".
  expect(handleGenerate).toHaveBeenCalledTimes(1);
  await act(async () => void chat.result.current[press]());
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  const [first, second] = handleGenerate.mock.calls.map(([options]) => options?.idempotencyKey);
  expect(first === second).toBe(isSame);
});

it('"Try again" orders no second reply to the newest message if an older reply failed', async () => {
  const chat = await open();
  let giveUp = () => {};
  handleGenerate.mockImplementationOnce(async (options) => {
    options?.onJob?.('submitted', 'slow job');
    await new Promise<void>((resolve) => (giveUp = resolve));
    return { kind: 'failed', jobState: 'submitted' };
  });
  await act(async () => void chat.result.current.handleSubmit('one'));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  await act(async () => void chat.result.current.handleSubmit('two'));
  await waitFor(() => expect(statuses(chat)).toEqual(['synced', 'synced']));
  expect(handleGenerate).toHaveBeenCalledTimes(2);
  const reply: LocalMessage = { id: 'r', role: 'assistant', content: 'Hi', createdAt: Date.now() };
  await act(async () => pipeline.stateHandlers.showMessage(reply));
  await act(async () => giveUp());

  await act(() => chat.result.current.tryAgain());
  await act(() => new Promise((resolve) => setTimeout(resolve, 60)));
  expect(handleGenerate).toHaveBeenCalledTimes(3);
  expect(handleGenerate).toHaveBeenLastCalledWith(expect.objectContaining({ jobId: 'slow job' }));
});

it('continues a reply after another sign-in, even if the earlier attempt ends later', async () => {
  const chat = await open();
  let endEarlierAttempt = () => {};
  handleGenerate.mockImplementationOnce(async (options) => {
    options?.onJob?.('submitted', 'job');
    await new Promise<void>((resolve) => (endEarlierAttempt = resolve));
    return { kind: 'cancelled', jobState: 'submitted' };
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  chat.unmount();
  abortAllRunningTasksOfSession();

  handleGenerate.mockReturnValueOnce(new Promise(() => undefined));
  await open();
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  expect(handleGenerate).toHaveBeenLastCalledWith(expect.objectContaining({ jobId: 'job' }));
  await act(async () => endEarlierAttempt());
  await setNetwork(false);
  await setNetwork(true);
  expect(handleGenerate).toHaveBeenCalledTimes(2);
});

it('orders no second reply while the first one is in progress', async () => {
  const chat = await open();
  let giveUp = () => {};
  handleGenerate.mockImplementationOnce(async (options) => {
    options?.onJob?.('submitted', 'job');
    await new Promise<void>((resolve) => (giveUp = resolve));
    return { kind: 'failed', jobState: 'submitted' };
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(statuses(chat)).toEqual(['synced']));
  await act(() => chat.result.current.retryMessage());
  expect(handleGenerate).toHaveBeenCalledTimes(1);

  await act(async () => giveUp());
  await act(() => chat.result.current.retryMessage());
  expect(handleGenerate).toHaveBeenCalledTimes(2);
  expect(handleGenerate).toHaveBeenLastCalledWith(expect.objectContaining({ jobId: 'job' }));
  expect(generateAnew).not.toHaveBeenCalled();
  await act(() => chat.result.current.retryMessage());
  expect(generateAnew).toHaveBeenCalledTimes(1);
});

it('requests a reply again, by the same key, after an attempt that threw an error', async () => {
  const chat = await open();
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(statuses(chat)).toEqual(['synced']));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  handleGenerate.mockClear();
  handleGenerate.mockRejectedValueOnce(new Error('unexpected'));
  await act(() => chat.result.current.handleGenerate());
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  await act(() => chat.result.current.handleGenerate());
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  const [first, second] = handleGenerate.mock.calls.map(([options]) => options?.idempotencyKey);
  expect(second).toBe(first);
});

it('gets a pending reply as soon as the role is loaded', async () => {
  const roles = getContacts();
  handleGenerate.mockImplementation(async () =>
    pipeline.contact ? { kind: 'replied' } : { kind: 'roleMissing' },
  );
  const chat = await open();
  await setNetwork(false);
  await act(async () => chat.result.current.handleSendTap({ type: 'tap', suffix: '' }));
  chat.unmount();
  setContacts(() => []);
  await setNetwork(true);
  await open();
  await act(() => new Promise<void>((resolve) => setTimeout(resolve, 50)));
  await act(async () => setContacts(() => roles));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalled(), { timeout: 5000 });
  expect(await handleGenerate.mock.results.at(-1)!.value).toEqual({ kind: 'replied' });
});

it('gets a reply that may be paid for, even while another one is in progress in the mode "wait"', async () => {
  queryClient.setQueryData([queryKeys.redPacketActivity], [{ id: 'luck', type: 'random' }]);
  // The random choice gives the first attempt no red packet. The retry must keep this result.
  const random = jest.spyOn(Math, 'random').mockReturnValue(0.99);
  const chat = await open();
  handleGenerate.mockImplementationOnce(async (options) => {
    // Simulate a lost response: the request was sent ("ordered"), but the app gets no job id.
    options?.onJob?.('ordered');
    await setNetwork(false);
    return { kind: 'offline' };
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  const orderedKey = handleGenerate.mock.lastCall![0]?.idempotencyKey;
  random.mockReturnValue(0);

  let isOtherReplyInProgress = true;
  const repliedKeys: unknown[] = [];
  handleGenerate.mockImplementation(async (options) => {
    if (isOtherReplyInProgress && !options?.bypassConcurrentGuard) return { kind: 'busy' };
    repliedKeys.push(options?.idempotencyKey);
    return { kind: 'replied' };
  });
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  expect(handleGenerate.mock.lastCall![0]?.redPacketActivityId).toBeUndefined();
  random.mockRestore();
  isOtherReplyInProgress = false;
  await setNetwork(false);
  await setNetwork(true);
  expect(repliedKeys).toEqual([orderedKey]);
});

it('does not continue an interrupted reply if the message has got a newer one', async () => {
  const chat = await open();
  handleGenerate.mockImplementationOnce(async (options) => {
    options?.onJob?.('submitted', 'job');
    await setNetwork(false);
    return { kind: 'offline' };
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  pipeline.callbacks.forgetRepliesTo?.(chat.result.current.messages[0]!.id);
  await setNetwork(true);
  await act(() => new Promise((resolve) => setTimeout(resolve, 30)));
  expect(handleGenerate).toHaveBeenCalledTimes(1);
});

it('continues each of several interrupted replies', async () => {
  const chat = await open();
  const jobs = ['job 1', 'job 2'];
  let cutOff = () => {};
  const isCutOff = new Promise<void>((resolve) => {
    cutOff = resolve;
  });
  handleGenerate.mockImplementation(async (options) => {
    if (!options?.jobId) options?.onJob?.('submitted', jobs.shift()!);
    await isCutOff;
    return jobs.length || !options?.jobId ? { kind: 'offline' } : replied;
  });
  await act(async () => void chat.result.current.handleSubmit('one'));
  await waitFor(() => expect(jobs).toHaveLength(1));
  await act(async () => void chat.result.current.handleSubmit('two'));
  await waitFor(() => expect(jobs).toHaveLength(0));
  await setNetwork(false);
  cutOff();
  await act(() => new Promise((resolve) => setTimeout(resolve, 30)));
  handleGenerate.mockClear();
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  const resumed = handleGenerate.mock.calls.map(([options]) => options?.jobId);
  expect(resumed).toEqual(['job 1', 'job 2']);
});

it('gets a reply to a sticker that was sent while an earlier reply was appearing', async () => {
  const chat = await open();
  await setNetwork(false);
  const lateBubble = {
    ...createUserMessagesWithTimes([Date.now() - 1])[0]!,
    role: 'assistant' as const,
  };
  await act(async () => {
    chat.result.current.handleSendSticker({ id: 's', categoryId: 'c', name: 'wave', image: 'w' });
    await new Promise((resolve) => setTimeout(resolve, 30));
    pipeline.stateHandlers.setMessages((shown) => [...shown, lateBubble]);
  });
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
});

it('uploads the messages of a closed chat, and gets the reply when it is reopened', async () => {
  renderHook(useUploadUnsentTexts);
  const chat = await open();
  await setNetwork(false);
  await act(async () => void chat.result.current.handleSubmit('hello'));
  chat.unmount();
  await setNetwork(true);
  await waitFor(() => expect(server.arrivedIds).toHaveLength(1));
  expect(handleGenerate).not.toHaveBeenCalled();
  await open();
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
});

it('uploads messages when the database opens, even if the chat was closed meanwhile', async () => {
  const chat = await open();
  SyncStorage.removeItem(STORAGE_KEYS.DB_MIGRATED);
  const content = '{"type":"text","content":"hi"}';
  const answer = createUserMessagesWithTimes([5], {
    role: 'assistant',
    content,
    syncStatus: 'pending',
  });
  await act(async () => void (await pipeline.syncMultipleMessages(answer)));
  chat.unmount();
  expect(server.arrivedIds).toEqual([]);
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED);
  await waitFor(() => expect(server.arrivedIds).toEqual(['m5']));
});

it('uploads unsent messages when the chat closes', async () => {
  const chat = await open();
  await MessageRepository.insertBatch(
    'chat',
    createUserMessagesWithTimes([5], { syncStatus: 'pending' }),
  );
  chat.unmount();
  await waitFor(() => expect(server.arrivedIds).toEqual(['m5']));
});

it('shows messages of a role that blocks the user, and keeps them unread if the chat is closed', async () => {
  const chat = await open();
  const newMessages = ['text', 'sticker'].map((type, i) => ({
    ...createUserMessagesWithTimes([i])[0]!,
    role: 'assistant' as const,
    content: JSON.stringify({ type, content: 'I am still angry' }),
  }));
  addUnreadCount('chat', 2);
  await act(async () => {
    appEvents.emit(EVENTS.BLOCKED_MESSAGE_NEW, { contactId: 'chat', newMessages });
    await new Promise((resolve) => setTimeout(resolve, 50));
  });
  expect(chat.result.current.messages).toHaveLength(1);
  expect(getUnreadCount('chat')).toBe(0);

  chat.unmount();
  addUnreadCount('chat', 1);
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(getUnreadCount('chat')).toBe(1);
  expect(await MessageRepository.getCount('chat')).toBe(2);
});

it('shows an unprompted message of a role only after all earlier messages', async () => {
  await MessageRepository.insertBatch('chat', createUserMessagesWithTimes(range(1, 60)));
  const chat = await open('chat', 'm5');
  const ids = () => chat.result.current.messages.map(({ id }) => id);
  expect(ids().at(-1)).toBe('m25');
  const newMessages = createUserMessagesWithTimes([61], { role: 'assistant' });
  await MessageRepository.insertBatch('chat', newMessages);
  await act(async () => {
    appEvents.emit(EVENTS.BLOCKED_MESSAGE_NEW, { contactId: 'chat', newMessages });
    await new Promise((resolve) => setTimeout(resolve, 50));
  });
  expect(ids().at(-1)).toBe('m25');
  while (chat.result.current.hasNewer) await act(() => chat.result.current.loadNewer());
  expect(ids()).toEqual(range(1, 61).map((time) => `m${time}`));
});

const transfer: TransferMessageContent = {
  type: 'transfer',
  id: 't',
  amount: 100,
  status: 'pending',
  receiverRoleId: 'chat',
};
const roleMessage = (id: string, action: object) => ({
  ...createUserMessagesWithTimes([5])[0]!,
  id,
  role: 'assistant' as const,
  content: JSON.stringify(action),
});
const gifts: GiftParams = {
  contactId: 'chat',
  orderId: 'o',
  message: 'for you',
  items: ['a', 'b', 'c'].map((code) => ({ id: code, code, name: code, quantity: 1, price: 5 })),
};
const call: EndedCall = {
  contactId: 'chat',
  callRecordAction: {
    type: 'call_record',
    status: 'connected',
    durationSec: 60,
    durationText: '01:00',
    endedAt: 1,
  },
};

it.each([
  [
    'a transfer',
    () => atomStore.set(transferParamsAtom, { transferAction: transfer }),
    ['transfer'],
    1,
  ],
  ['three gifts', () => atomStore.set(giftParamsAtom, gifts), ['gift', 'gift', 'gift'], 1],
  ['a call', () => atomStore.set(callParamsAtom, call), ['call_record'], 0],
])('posts %s from another screen once', async (_, handOver, types, replies) => {
  // Another screen hands over messages while this chat is closed. The app posts them immediately,
  // so the chat must show them when it opens.
  handOver();
  const chat = await open();
  await waitFor(() => expect(chat.result.current.messages).toHaveLength(types.length));
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)));
  const contents = chat.result.current.messages.map(({ content }) => parseMessageContent(content));
  expect(contents.map(({ type }) => type)).toEqual(types);
  expect(server.arrivedIds).toHaveLength(types.length);
  expect(handleGenerate).toHaveBeenCalledTimes(replies);
  const left = [
    atomStore.get(transferParamsAtom),
    atomStore.get(giftParamsAtom),
    atomStore.get(callParamsAtom),
  ];
  expect(left).toEqual([null, null, null]);
});

it('updates the lower screen of a chat when the upper one closes', async () => {
  await MessageRepository.insertBatch('chat', createUserMessagesWithTimes(range(1, 60)));
  const below = await open();
  const above = await open('chat', 'm5');
  await act(async () => void above.result.current.handleSubmit('said above'));
  await waitFor(() => expect(above.result.current.messages.at(-2)?.id).toBe('m60'));
  await act(async () => above.result.current.deleteMessage('m60'));
  above.unmount();
  const last = () => below.result.current.messages.slice(-2).map(({ content }) => content);
  await waitFor(() => expect(last()).toEqual(['words of m59', 'said above']));

  await act(async () => atomStore.set(giftParamsAtom, gifts));
  await waitFor(() => expect(below.result.current.messages.slice(-3)).toHaveLength(3));
  expect(last().map((content) => parseMessageContent(content).type)).toEqual(['gift', 'gift']);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
});

it('posts gifts to a chat that reuses the screen of another one', async () => {
  atomStore.set(giftParamsAtom, gifts);
  await MessageRepository.insertBatch('chat', createUserMessagesWithTimes([1]));
  const chat = await open('nobody yet');
  await preloadNewestMessages('chat');
  chat.rerender({ chatId: 'chat' });
  await waitFor(() => expect(chat.result.current.messages).toHaveLength(4));
});

it.each([
  ['claimed now', { redPacketAction: {} as RedPacketMessageContent }, 2, 'synced', 1],
  ['claimed on another device', { skipServerSync: true }, 0, 'synced', 0],
])('updates a red packet that was %s', async (_, changes, requests, status, replies) => {
  const packet = { type: 'red_packet', status: 'issued' };
  // The red packet is older than the messages that the chat loads when it opens.
  const old = roleMessage('packet', packet);
  await MessageRepository.insertBatch('chat', [old, ...createUserMessagesWithTimes(range(10, 40))]);
  server.addMessages([5], { clientMessageId: 'packet', content: packet as never });
  const chat = await open();
  await waitFor(() => expect(chat.result.current.syncStatus).toBe('idle'));
  server.requests.length = 0;
  const content = JSON.stringify({ ...packet, status: 'claimed' });
  await act(async () => {
    const updatedOriginalMessage = { ...old, content };
    atomStore.set(redPacketParamsAtom, { contactId: 'chat', updatedOriginalMessage, ...changes });
    await new Promise((resolve) => setTimeout(resolve, 100));
  });
  const stored = await MessageRepository.getById('packet');
  expect(stored).toMatchObject({ content, syncStatus: status });
  expect(server.requests.filter(({ method }) => method !== 'GET')).toHaveLength(requests);
  expect(handleGenerate).toHaveBeenCalledTimes(replies);
});

it.each(['completed', 'failed'] as const)(
  'gets the reply to a text when the recognition of the image before it has %s',
  async (status) => {
    const chat = await open();
    const picture = {
      ...createUserMessagesWithTimes([1])[0]!,
      content: '{"type":"user_image","status":"uploading"}',
    };
    messageIdsWithRunningUpload.add(picture.id);
    await act(async () => {
      chat.result.current.setMessages([picture]);
      chat.result.current.handleSubmit('What is it?');
      await new Promise((resolve) => setTimeout(resolve, 60));
    });
    expect(handleGenerate).not.toHaveBeenCalled();
    await act(async () => {
      await chat.result.current.editMessage(picture.id, { type: 'user_image', status });
    });
    await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
    messageIdsWithRunningUpload.clear();
  },
);

it('has the role react to a recall, with the recalled message', async () => {
  const chat = await open();
  await act(async () => void chat.result.current.handleSubmit('oh no'));
  await waitFor(() => expect(statuses(chat)).toEqual(['synced']));
  const { id } = chat.result.current.messages[0]!;
  await act(async () => expect(await chat.result.current.recallMessage(id)).toBe(true));
  const [{ allMsgs, recalledMessageId }] = jest.mocked(handleRecallReaction).mock.calls[0]!;
  expect(recalledMessageId).toBe(id);
  expect(parseMessageContent(allMsgs[0]!.content)).toMatchObject({ type: 'recalled_message' });
});

it('has the role react to a recall later if an image is still being recognised', async () => {
  const chat = await open();
  const picture = {
    ...createUserMessagesWithTimes([1])[0]!,
    content: '{"type":"user_image","status":"uploading"}',
  };
  messageIdsWithRunningUpload.add(picture.id);
  await act(async () => {
    chat.result.current.setMessages([picture]);
    chat.result.current.handleSubmit('oh no');
  });
  await waitFor(() => expect(statuses(chat)[1]).toBe('synced'));
  const { id } = chat.result.current.messages[1]!;
  // This random number means that the role has not read the recalled message.
  const random = jest.spyOn(Math, 'random').mockReturnValue(0.9);
  handleRecallReaction.mockResolvedValueOnce({ kind: 'postponed' });
  await act(async () => expect(await chat.result.current.recallMessage(id)).toBe(true));
  random.mockRestore();
  expect(handleGenerate).not.toHaveBeenCalled();
  await act(async () => {
    await chat.result.current.editMessage(picture.id, { type: 'user_image', status: 'failed' });
  });
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  expect(handleGenerate).toHaveBeenCalledWith(expect.objectContaining({ questionId: id }));
  messageIdsWithRunningUpload.clear();
});
