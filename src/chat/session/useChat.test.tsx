import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { useAIGeneration, type AIGenerationInput, type GenerateOptions } from '@/ai';
import { appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import { addUnreadCount, getUnreadCount } from '@/roles/unread';
import { MessageRepository } from '@/store';
import { useChat } from '.';
import { ChatServer, startChatAccount, textsAt } from './testing';
import { useWaitingTexts } from './sending/waitingTexts';

jest.mock('expo-router', () => ({ usePathname: () => '/chat' }));
jest.mock('@/platform/audio', () => jest.requireActual('@/platform/audio/soundFiles'));
// The phones' preset gives every message the same id.
jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
  setSentryUser: jest.fn(),
}));
jest.mock('@/core/moderation', () => ({
  checkText: async () => ({ isApproved: true, hint: [] }),
}));
jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), useAIGeneration: jest.fn() }));

const mockNetwork = { connected: true, listeners: new Set<(connected: boolean) => void>() };
jest.mock('@/platform/network/connection', () => ({
  isConnected: async () => mockNetwork.connected,
  subscribeNetwork: (listener: (connected: boolean) => void) => {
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

const handleGenerate = jest.fn(
  async (_?: GenerateOptions): Promise<string | undefined> => 'a reply',
);
const handleRecallReaction = jest.fn(async () => 'a reaction');
let server: ChatServer;
let pipeline: AIGenerationInput;

beforeEach(async () => {
  server = new ChatServer();
  // An unknown balance holds nothing back.
  server.fault = ({ path }) => (path.endsWith('/assets/detail') ? 'down' : null);
  await startChatAccount();
  await setNetwork(true);
  handleGenerate.mockReset().mockResolvedValue('a reply');
  const generation = {
    handleGenerate,
    handleGenerateFixedRedPacket: jest.fn(),
    handleRecallReaction,
    retryMessage: jest.fn(),
    clearErrorMsg: jest.fn(),
    errorMsg: null,
    auditErrorMsg: null,
  };
  jest.mocked(useAIGeneration).mockImplementation((input) => {
    pipeline = input;
    return generation;
  });
});

const Wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

async function open() {
  const prepareContactForPrompt = async () => undefined;
  const chat = renderHook(() => useChat({ chatId: 'chat', prepareContactForPrompt }), {
    wrapper: Wrapper,
  });
  await waitFor(() => expect(chat.result.current.isInitialLoading).toBe(false));
  return chat;
}

const statuses = (chat: { result: { current: ReturnType<typeof useChat> } }) =>
  chat.result.current.messages.map(({ syncStatus }) => syncStatus);

it('sends what was written offline when the network returns, and has the role answer once', async () => {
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

it('waits on for a reply that was cut off, and does not ask for it anew', async () => {
  const chat = await open();
  handleGenerate.mockImplementationOnce(async (options) => {
    options?.onJob?.('submitted', 'job');
    await setNetwork(false);
    return undefined;
  });
  await act(async () => void chat.result.current.handleSubmit('hello'));
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  expect(handleGenerate).toHaveBeenLastCalledWith(expect.objectContaining({ jobId: 'job' }));
  await setNetwork(false);
  await setNetwork(true);
  expect(handleGenerate).toHaveBeenCalledTimes(2);
});

it('takes up each of several replies that were cut off', async () => {
  const chat = await open();
  const jobs = ['job 1', 'job 2'];
  handleGenerate.mockImplementation(async (options) => {
    if (!options?.jobId) options?.onJob?.('submitted', jobs.shift()!);
    await new Promise((resolve) => setTimeout(resolve, 50));
    return jobs.length || !options?.jobId ? undefined : 'a reply';
  });
  await act(async () => void chat.result.current.handleSubmit('one'));
  await waitFor(() => expect(jobs).toHaveLength(1));
  await act(async () => void chat.result.current.handleSubmit('two'));
  await waitFor(() => expect(jobs).toHaveLength(0));
  await setNetwork(false);
  await act(() => new Promise((resolve) => setTimeout(resolve, 80)));
  handleGenerate.mockClear();
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(2));
  const resumed = handleGenerate.mock.calls.map(([options]) => options?.jobId);
  expect(resumed).toEqual(['job 1', 'job 2']);
});

it('has the role answer a sticker that went out while an earlier reply still appeared', async () => {
  const chat = await open();
  await setNetwork(false);
  const lateBubble = { ...textsAt([Date.now() - 1])[0]!, role: 'assistant' as const };
  await act(async () => {
    chat.result.current.handleSendSticker({ id: 's', categoryId: 'c', name: 'wave', image: 'w' });
    await new Promise((resolve) => setTimeout(resolve, 30));
    pipeline.stateHandlers.setMessages((shown) => [...shown, lateBubble]);
  });
  await setNetwork(true);
  await waitFor(() => expect(handleGenerate).toHaveBeenCalledTimes(1));
});

it('sends what waits in a closed chat, and asks for the reply when it is opened again', async () => {
  renderHook(useWaitingTexts);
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

it('loads the chat again only after the reply has been shown', async () => {
  await MessageRepository.insertBatch('chat', textsAt([1]));
  const chat = await open();
  act(() => pipeline.stateHandlers.setStatus('streaming'));
  await MessageRepository.insertBatch('chat', textsAt([2], { role: 'assistant' }));
  await act(async () => void appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED));
  expect(chat.result.current.messages).toHaveLength(1);
  act(() => pipeline.stateHandlers.setStatus('streamed'));
  await waitFor(() => expect(chat.result.current.messages).toHaveLength(2));
});

it('shows what a blocking role sends, which stays unread for who has left', async () => {
  const chat = await open();
  const newMessages = ['text', 'sticker'].map((type, i) => ({
    ...textsAt([i])[0]!,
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
