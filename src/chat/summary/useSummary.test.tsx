import { act, renderHook, waitFor } from '@testing-library/react-native';
import { QueryClientProvider } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { getAiJson } from '@/ai';
import { abortAllRunningTasksOfChat } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { AutoSummary, Contact, LocalMessage } from '@/model';
import { defaultMemoryEnhanceSetting, useContact } from '@/roles/contacts';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { useSummary } from './useSummary';

jest.mock('@/core/moderation', () => ({}));
jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));

const askModel = jest.mocked(getAiJson);
const getSummaryOf = (): AutoSummary => getContacts()[0]!.autoSummary!;

const messageAt = (createdAt: number): LocalMessage => ({
  id: `m${createdAt}`,
  role: createdAt % 2 ? 'user' : 'assistant',
  createdAt,
  content: JSON.stringify({ type: 'text', content: `words ${createdAt}` }),
});

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

/** Calls `useSummary` as a chat screen does. `newest` is the time of the chat's newest message. */
function useOpenChat({ newest }: { newest?: number }) {
  const { contact, updateContact } = useContact('chat');
  const newestMessageId = newest ? messageAt(newest).id : undefined;
  useSummary({ chatId: 'chat', contact, newestMessageId, updateContact });
}

/**
 * Opens a chat whose newest message has the given time. Returns a function that adds a newer
 * message.
 */
function openChat(newest: number | undefined) {
  const { rerender } = renderHook(useOpenChat, { wrapper, initialProps: { newest } });
  return async (time: number, changes: Partial<LocalMessage> = {}) => {
    await MessageRepository.insert('chat', { ...messageAt(time), ...changes });
    rerender({ newest: time });
    await settle();
  };
}

const waitForJobs = (count: number) => waitFor(() => expect(askModel).toHaveBeenCalledTimes(count));

const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 50)));

beforeEach(async () => {
  jest.resetAllMocks();
  queryClient.setQueryData(['summaryPrompt', i18n.language], 'Sum it up');
  const autoSummary = { enabled: true, interval: 10, summary: 'Old', lastSummarizedAt: 2 };
  setContacts((): Contact[] => [{ id: 'chat', name: 'Mio', autoSummary }]);
  await createTestDatabase();
  await MessageRepository.insertBatch(
    'chat',
    Array.from({ length: 11 }, (_, i) => messageAt(i + 1)),
  );
});

it('summarizes a chat after enough new messages, even if the screen shows fewer', async () => {
  let finishSummary!: (summary: string) => void;
  askModel.mockReturnValueOnce(new Promise((resolve) => (finishSummary = resolve)));
  const add = openChat(11);
  await settle();
  expect(askModel).not.toHaveBeenCalled();

  await add(12);
  await waitForJobs(1);
  await add(13);
  expect(askModel).toHaveBeenCalledTimes(1);
  const [messages, , type] = askModel.mock.lastCall!;
  expect(messages[0]).toEqual({ role: 'system', content: 'Sum it up' });
  expect(messages[1]!.content).toMatch(/^user: words 1\nassistant: words 2\n.*words 12$/s);
  expect(type).toBe('summary');

  act(() =>
    updateRole('chat', { autoSummary: { ...getSummaryOf(), interval: 20, prompt: 'My way' } }),
  );
  finishSummary('New');
  await waitFor(() => expect(getSummaryOf().summary).toBe('New'));
  expect(getSummaryOf()).toEqual({
    enabled: true,
    interval: 20,
    prompt: 'My way',
    summary: 'New',
    lastSummarizedAt: 12,
    lastSummaryIndex: 13,
  });
  expect(askModel).toHaveBeenCalledTimes(1);
});

it('leaves out messages that are still in moderation, and counts them later', async () => {
  askModel.mockResolvedValueOnce('New');
  const add = openChat(11);
  await add(13, { syncStatus: 'local' });
  expect(askModel).not.toHaveBeenCalled();
  await add(12);
  await waitForJobs(1);
  expect(askModel.mock.lastCall![0][1]!.content).toMatch(/words 12$/);
  await waitFor(() => expect(getSummaryOf().lastSummarizedAt).toBe(12));
});

it('counts enough approved messages even if moderation never ends for an older one', async () => {
  askModel.mockResolvedValueOnce('New');
  await MessageRepository.update('m3', { syncStatus: 'local' });
  const add = openChat(11);
  await add(12);
  expect(askModel).not.toHaveBeenCalled();
  await add(13);
  await waitForJobs(1);
});

it('keeps the old summary after a failure, and tries again after the next message', async () => {
  askModel.mockRejectedValueOnce(new Error('Down')).mockResolvedValueOnce(' ');
  const add = openChat(11);
  await add(12);
  await waitForJobs(1);
  act(() => updateRole('chat', { autoSummary: { ...getSummaryOf(), lastSummaryIndex: 0 } }));
  await settle();
  expect(askModel).toHaveBeenCalledTimes(1);
  await add(13);
  await waitForJobs(2);
  expect(getSummaryOf().summary).toBe('Old');
});

it('makes no summary while newer messages remain to be loaded', async () => {
  await MessageRepository.insert('chat', messageAt(12));
  openChat(undefined);
  await settle();
  expect(askModel).not.toHaveBeenCalled();
});

it('drops a summary whose messages were cleared during the request', async () => {
  let finishSummary!: (summary: string) => void;
  askModel.mockReturnValueOnce(new Promise((resolve) => (finishSummary = resolve)));
  const add = openChat(11);
  await add(12);
  await waitForJobs(1);
  act(() => abortAllRunningTasksOfChat('chat'));
  finishSummary('New');
  await settle();
  expect(getSummaryOf().summary).toBe('Old');
});

it('uses the default settings for a role without settings', async () => {
  setContacts(() => [{ id: 'chat', name: 'Mio' }]);
  askModel.mockResolvedValueOnce('New');
  const { interval } = defaultMemoryEnhanceSetting.autoSummary;
  const older = Array.from({ length: interval }, (_, i) => messageAt(100 + i));
  await MessageRepository.insertBatch('chat', older);
  await openChat(11)(100 + interval);
  await waitForJobs(1);
  await waitFor(() => expect(getSummaryOf()).toMatchObject({ enabled: true, summary: 'New' }));
});
