import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import {
  AuditRejectError,
  deriveReplyMessageId,
  getAiJson,
  MessageType,
  pollResult,
  type AiRequestMessage,
} from '@/ai';
import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import { atomStore, getGroupById, groupsAtom, setContacts } from '@/core/state';
import { checkImage } from '@/core/uploads';
import { parseMessageContent, type ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import { getUnreadCount } from '@/roles/unread';
import { closeDatabase, MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { deleteAllChatMessages } from '@/store/sync';
import { createContact } from '@/store/sync/testing';
import { ChatController } from '../../session/ChatController';
import { recordPendingReply } from '../../session/replies/pendingReplies';
import { changePendingReplies } from '../../session/replies/pendingReplyStorage';
import { attemptReply, getDueReplies } from '../../session/replies/replyAttempts';
import {
  createUserMessagesWithTimes,
  PagedFakeChatServer,
  range,
  signInWithTestChat,
} from '../../session/testing';
import { updateGroup } from '../records/updateGroup';
import { clearGroupHistory } from '../settings/clearGroupHistory';
import {
  refreshLastGroupMessageInChatList,
  showAsLastGroupMessageInChatList,
} from './groupPreview';
import { useGroupChat } from './useGroupChat';

/**
 * Functions that simulate a short loss of focus, one for each `useFocusEffect` of the open screens.
 */
const mockFocusChanges = new Set<() => void>();
jest.mock('expo-router', () => {
  const { useEffect, useState } = jest.requireActual<typeof import('react')>('react');
  return {
    usePathname: () => '/chat/group',
    useFocusEffect(effect: () => void) {
      const [count, setCount] = useState(0);
      useEffect(() => {
        const cover = () => setCount((times) => times + 1);
        mockFocusChanges.add(cover);
        return () => void mockFocusChanges.delete(cover);
      }, []);
      useEffect(effect, [effect, count]);
    },
  };
});
jest.mock('@/platform/audio', () => jest.requireActual('@/platform/audio/soundPaths'));
/** Whether another browser tab has taken over the chats. */
let mockIsOtherTabActive = false;
jest.mock('@/platform/tab-lock', () => {
  const { createLockBetweenBrowserTabs } = jest.requireActual('@/platform/tab-lock/index.native');
  return {
    createLockBetweenBrowserTabs: () => ({
      ...createLockBetweenBrowserTabs(),
      isHeld: () => !mockIsOtherTabActive,
    }),
  };
});
// jest-expo's mock of `getRandomValues` leaves all bytes at 0, so all messages would get the same
// id.
jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/uploads', () => ({
  ...jest.requireActual('@/core/uploads'),
  checkImage: jest.fn(),
}));
jest.mock('../../session/media/prepareImageForUpload', () => ({
  prepareImageForUpload: async (uri: string) => uri,
}));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), warn: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
  setSentryUser: jest.fn(),
}));
jest.mock('@/ai', () => ({
  ...jest.requireActual('@/ai'),
  getAiJson: jest.fn(),
  pollResult: jest.fn(),
  postAiImageUnderstand: async () => ({ id: 'job' }),
}));
/**
 * Each function ends one pause between two messages. In this test, pauses do not end on their own.
 */
const mockPauses: (() => void)[] = [];
jest.mock('../rounds/abortableWaits', () => {
  const { waitUnlessAborted } = jest.requireActual<typeof import('../rounds/abortableWaits')>(
    '../rounds/abortableWaits',
  );
  const pause = (signal: AbortSignal) =>
    waitUnlessAborted(signal, new Promise<void>((resolve) => mockPauses.push(resolve)));
  return { waitUnlessAborted, pause };
});

const GROUP = 'local';
const ROOM = 'room';
const members = [
  { roleId: 'mia', name: 'Mia' },
  { roleId: 'leo', name: 'Leo' },
];

interface Job {
  request: string;
  reply: (text: string) => Promise<void>;
  fail: (error: Error) => Promise<void>;
}

let server: PagedFakeChatServer;
/** The requests to the AI. Each test decides when they get a response. */
let jobs: Job[];

beforeEach(async () => {
  mockPauses.length = 0;
  server = new PagedFakeChatServer();
  // The request for the balance fails, so the balance does not limit what the user sends.
  server.getFault = ({ path }) => (path.endsWith('/assets/detail') ? 'down' : null);
  await signInWithTestChat();
  setContacts(() => ['mia', 'leo'].map(createContact));
  const group: ChatGroup = {
    id: GROUP,
    cid: ROOM,
    name: 'We',
    members,
    createdAt: 1,
    updatedAt: 1,
  };
  atomStore.set(groupsAtom, [group]);
  jobs = [];
  jest.mocked(getAiJson).mockImplementation(
    (request) =>
      new Promise((resolve, reject) => {
        jobs.push({
          request: request.map(({ content }: AiRequestMessage) => content).join('\n'),
          reply: (text) => act(async () => resolve(text)),
          fail: (error) => act(async () => reject(error)),
        });
      }),
  );
});
queryClient.setDefaultOptions({ queries: { retry: false } });
afterEach(() => {
  abortAllRunningTasksOfSession();
  queryClient.clear();
});

const Wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

async function open(initialMessageId?: string) {
  const useOpen = () => useGroupChat({ groupId: GROUP, initialMessageId });
  const screen = renderHook(useOpen, { wrapper: Wrapper });
  await waitFor(() => expect(screen.result.current.isInitialLoading).toBe(false));
  return screen;
}
type Screen = Awaited<ReturnType<typeof open>>;

const turn = (id: string, ...said: string[]): string =>
  `<turn speakerId="${id}">${said.map((one) => `<sentence>${one}</sentence>`).join('')}</turn>`;

const getText = ({ content }: { content: string }) => {
  const action = parseMessageContent(content);
  return action.type === 'text' ? action.content : action.type;
};
const shown = ({ result }: Screen) => result.current.messages.map(getText);
const getStoredTexts = async () => (await MessageRepository.getAllMessages(ROOM)).map(getText);
const endPauses = () => mockPauses.splice(0).forEach((end) => end());
/**
 * Repeatedly ends all current pauses until `assert` succeeds, because a new pause follows each
 * message.
 */
const endPausesUntil = (assert: () => void) =>
  waitFor(() => {
    endPauses();
    assert();
  });
const settle = (ms = 30) => act(() => new Promise((resolve) => setTimeout(resolve, ms)));

async function send({ result }: Screen, text: string): Promise<Job> {
  const { length } = jobs;
  await act(async () => void result.current.handleSubmit(text));
  await waitFor(() => expect(jobs).toHaveLength(length + 1));
  return jobs[length]!;
}

it('shows the replies of the members one by one, and uploads all of them', async () => {
  const chat = await open();
  const job = await send(chat, 'hello @Leo');
  expect(job.request).toContain('hello @Leo');
  expect(chat.result.current.isTyping).toBe(true);

  await job.reply(turn('r2', 'hi') + turn('r1', 'well'));
  await waitFor(() => expect(shown(chat)).toEqual(['hello @Leo', 'hi']));
  expect(await getStoredTexts()).toEqual(['hello @Leo', 'hi', 'well']);
  // The chat does not show the last reply yet, but all replies are stored. So `interactionCount`
  // must already include them.
  expect(getGroupById(GROUP)).toMatchObject({
    lastMessage: 'hi',
    lastMessageRole: 'assistant',
    interactionCount: 1,
  });

  await endPausesUntil(() => expect(chat.result.current.isTyping).toBe(false));
  expect(shown(chat)).toEqual(['hello @Leo', 'hi', 'well']);
  expect(getGroupById(GROUP)?.lastMessage).toBe('well');
  expect(getUnreadCount(GROUP)).toBe(0);
  await waitFor(() => expect(server.arrivedIds).toHaveLength(3));
  const speakers = [...server.messages.values()].map(({ senderId }) => senderId);
  expect(speakers.sort()).toEqual(['bot-leo', 'bot-mia', 'user']);
});

it('continues while the screen is closed, and counts the replies as unread', async () => {
  const first = await open();
  const jobOfFirst = await send(first, 'one');
  const jobOfSecond = await send(first, 'two');
  await jobOfSecond.reply(turn('r1', 'd', 'e'));
  await jobOfFirst.reply(turn('r1', 'a', 'b', 'c'));
  await waitFor(() => expect(shown(first)).toEqual(['one', 'two', 'a']));
  first.unmount();
  await endPausesUntil(() => expect(getUnreadCount(GROUP)).toBe(4));
  expect(getGroupById(GROUP)?.lastMessage).toBe('e');
  await endPausesUntil(() => expect(getGroupById(GROUP)?.interactionCount).toBe(2));

  const all = ['one', 'two', 'a', 'b', 'c', 'd', 'e'];
  const again = await open();
  expect(shown(again)).toEqual(all);
  expect(getUnreadCount(GROUP)).toBe(0);
  expect(await getStoredTexts()).toEqual(all);
});

it('continues in a screen that is opened during a round', async () => {
  const first = await open();
  await (await send(first, 'one')).reply(turn('r1', 'a', 'b'));
  await waitFor(() => expect(shown(first)).toEqual(['one', 'a']));
  first.unmount();
  const again = await open();
  expect(shown(again)).toEqual(['one', 'a']);
  await endPausesUntil(() => expect(shown(again)).toEqual(['one', 'a', 'b']));
  expect(getUnreadCount(GROUP)).toBe(0);
});

it('cancels the rounds of an older screen, but shows replies that were stored', async () => {
  const below = await open();
  await (await send(below, 'one')).reply(turn('r1', 'a', 'b', 'c'));
  await waitFor(() => expect(shown(below)).toEqual(['one', 'a']));
  // The app stores the members' messages with times 1 ms apart, so the last time is slightly in the
  // future. Wait until that time has passed, so that the next message gets a later time.
  await new Promise((resolve) => setTimeout(resolve, 5));
  const waiting = await send(below, 'two');
  const above = await open();
  const job = await send(above, 'three');
  await waitFor(() => expect(below.result.current.isTyping).toBe(false));
  await waiting.reply(turn('r1', 'unheard'));
  await job.reply(turn('r2', 'd'));
  const all = ['one', 'a', 'b', 'c', 'two', 'three', 'd'];
  await endPausesUntil(() => expect(shown(above)).toEqual(all));
  expect(await getStoredTexts()).toEqual(all);
  above.unmount();
  await waitFor(() => expect(shown(below)).toEqual(all));
});

const clear = async () => {
  jest.spyOn(apiClient, 'post').mockResolvedValueOnce({ clearMessagesTs: 5 });
  await clearGroupHistory(GROUP);
};

describe.each([
  ['the history is cleared', clear],
  [
    'the group is dismissed',
    async () => {
      await clear();
      updateGroup(GROUP, { deleted: true });
    },
  ],
  ['another device has dismissed the group', async () => void atomStore.set(groupsAtom, [])],
  [
    'the user signs out',
    async () => {
      abortAllRunningTasksOfSession();
      await deleteAllChatMessages(ROOM);
    },
  ],
])('when %s', (_, end) => {
  it.each([
    ['the AI writes', false],
    ['the replies appear', true],
  ])('while %s, no more replies appear', async (_when, isSpeaking) => {
    const chat = await open();
    const job = await send(chat, 'hello');
    const reply = () => job.reply(turn('r1', 'a', 'b', 'c'));
    if (isSpeaking) {
      await reply();
      await waitFor(() => expect(shown(chat)).toEqual(['hello', 'a']));
    }
    await act(end);
    const before = getGroupById(GROUP);
    if (!isSpeaking) await reply();
    for (let sentences = 0; sentences < 3; sentences++) {
      await settle();
      endPauses();
    }
    await settle();
    expect(await getStoredTexts()).not.toContain('c');
    if (end === clear)
      expect([...server.messages.values()].map(({ senderType }) => senderType)).not.toContain(
        'BOT',
      );
    expect(getGroupById(GROUP)).toEqual(before);
    expect(getUnreadCount(GROUP)).toBe(0);
    expect(chat.result.current).toMatchObject({ errorMsg: null, isTyping: false });
  });
});

it('deletes only the message that the content review refuses', async () => {
  const chat = await open();
  const first = await send(chat, 'fine');
  const second = await send(chat, 'refused');
  await act(async () => void chat.result.current.handleSubmit('{"a":1}'));
  await waitFor(() => expect(jobs).toHaveLength(3));
  await first.reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toContain('hi'));
  await second.fail(new AuditRejectError('self_harm_or_suicidal_ideation'));
  await waitFor(() => expect(shown(chat)).toEqual(['fine', '{"a":1}', 'hi']));
  expect(chat.result.current).toMatchObject({ errorMsg: null, crisisModalVisible: true });
  await waitFor(() => expect(server.arrivedIds).toHaveLength(3));
  expect(await getStoredTexts()).toEqual(['fine', '{"a":1}', 'hi']);
  await act(async () => chat.result.current.deleteMessage(chat.result.current.messages[2]!.id));
  expect(getGroupById(GROUP)?.lastMessage).toBe('{"a":1}');
  const last = await send(chat, 'refused later');
  chat.unmount();
  await last.fail(new AuditRejectError());
  await waitFor(() => expect(getGroupById(GROUP)?.lastMessage).toBe('fine'));
});

it('deletes a refused image even if its description came after a reply to a later text', async () => {
  let describe = (_: string): void => undefined;
  const description = new Promise<string>((resolve) => (describe = resolve));
  jest.mocked(pollResult).mockReturnValue(description);
  const chat = await open();
  const picture = { type: 'user_image', imageUri: 'picked' } as const;
  await act(() => chat.result.current.handleSendRecognition(picture, { key: 'stored.jpg' }));
  await (await send(chat, 'hello')).reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toEqual(['user_image', 'hello', 'hi']));
  await act(async () => describe('refused'));
  await waitFor(() => expect(jobs).toHaveLength(2));
  await jobs[1]!.fail(new AuditRejectError());
  await waitFor(() => expect(shown(chat)).toEqual(['hello', 'hi']));
});

it('keeps an image that the user can retry if moderation refuses a later text', async () => {
  jest.mocked(pollResult).mockRejectedValueOnce(new Error('no description'));
  const chat = await open();
  const picture = { type: 'user_image', imageUri: 'picked' } as const;
  await act(() => chat.result.current.handleSendRecognition(picture, { key: 'stored.jpg' }));
  await (await send(chat, 'refused')).fail(new AuditRejectError());
  await waitFor(() => expect(shown(chat)).toEqual(['user_image']));
});

it('keeps a message that moderation has approved for another screen of the group', async () => {
  const below = await open();
  await send(below, 'one');
  const above = await open();
  await (await send(above, 'two')).reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(above)).toEqual(['one', 'two', 'hi']));
  above.unmount();
  await (await send(below, 'refused')).fail(new AuditRejectError());
  await waitFor(() => expect(shown(below)).not.toContain('refused'));
  expect(shown(below)).toEqual(['one', 'two', 'hi']);
});

it('can try again after a failure, even if the message could not be stored', async () => {
  const chat = await open();
  const write = jest.spyOn(MessageRepository, 'insertBatch').mockRejectedValue(new Error('full'));
  const job = await send(chat, 'hello');
  write.mockRestore();
  expect(job.request).toContain('hello');
  await job.reply('<response></response>');
  expect(chat.result.current.errorMsg).toBeTruthy();

  await act(async () => void chat.result.current.handleGenerate());
  await waitFor(() => expect(jobs).toHaveLength(2));
  await jobs[1]!.reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toEqual(['hello', 'hi']));
  expect(getGroupById(GROUP)?.interactionCount).toBe(1);
});

it.each([
  ['an order without a response is repeated with the same idempotency key', 'ordered', 1, true],
  ['this key is also used if a crash has left two records of the reply', 'ordered', 2, true],
  ['a refused order is repeated with a new idempotency key', 'ended', 1, false],
] as const)('%s', async (_, state, recordCount, isSame) => {
  const chat = await open();
  const getOptions = () => jest.mocked(getAiJson).mock.lastCall![3]!;
  const job = await send(chat, 'hello');
  const { idempotencyKey, onJob } = getOptions();
  onJob!(state);
  await job.fail(new Error('Network Error'));
  expect(chat.result.current.errorMsg).toBeTruthy();
  if (recordCount === 2)
    changePendingReplies(ROOM, ([reply]) => [reply!, { id: 'new', messageId: reply!.messageId }]);
  await act(async () => void chat.result.current.handleGenerate());
  await waitFor(() => expect(jobs).toHaveLength(2));
  expect(getOptions().idempotencyKey === idempotencyKey).toBe(isSame);
  await jobs[1]!.reply(turn('r1', 'hi'));
});

it('orders no second reply if the user tries again while the reply is on its way', async () => {
  const chat = await open();
  const first = await send(chat, 'one');
  const second = await send(chat, 'two');
  await first.fail(new Error('Network Error'));
  expect(chat.result.current.errorMsg).toBeTruthy();
  await act(async () => void chat.result.current.handleGenerate());
  await settle();
  expect(jobs).toHaveLength(2);
  await second.reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toEqual(['one', 'two', 'hi']));
});

it.each([
  ['an older message', false],
  ['the greeting', true],
])('if %s got no reply in time, "Try again" fetches only that reply', async (_, isGreeting) => {
  if (isGreeting) updateGroup(GROUP, { kickoffPending: true });
  const chat = await open();
  if (!isGreeting) await send(chat, 'one');
  await waitFor(() => expect(jobs).toHaveLength(1));
  jest.mocked(getAiJson).mock.lastCall![3]!.onJob!('submitted', 'slow job');
  await (await send(chat, 'newest')).reply(turn('r1', 'hi'));
  await jobs[0]!.fail(new Error('timeout'));
  await waitFor(() => expect(shown(chat).at(-1)).toBe('hi'));
  expect(chat.result.current.errorMsg).toBeTruthy();

  await act(async () => void chat.result.current.handleGenerate());
  await settle();
  expect(jobs).toHaveLength(3);
  expect(jest.mocked(getAiJson).mock.lastCall![3]).toMatchObject({ jobId: 'slow job' });
});

it('repeats the order of a failed greeting if the user tries again', async () => {
  updateGroup(GROUP, { kickoffPending: true });
  const chat = await open();
  await waitFor(() => expect(jobs).toHaveLength(1));
  const [request, , , options] = jest.mocked(getAiJson).mock.lastCall!;
  options!.onJob!('ordered');
  await jobs[0]!.fail(new Error('Network Error'));
  await act(async () => void chat.result.current.handleGenerate());
  await waitFor(() => expect(jobs).toHaveLength(2));
  const [repeatedRequest, , , repeatedOptions] = jest.mocked(getAiJson).mock.lastCall!;
  expect(repeatedRequest).toEqual(request);
  expect(repeatedOptions!.idempotencyKey).toBe(options!.idempotencyKey);
  await jobs[1]!.reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toEqual(['hi']));
});

it('shows that the balance is too low', async () => {
  const tell = jest.spyOn(toast, 'error').mockClear();
  const chat = await open();
  await (await send(chat, 'hello')).fail(new Error('InsufficientBalance'));
  expect(tell).toHaveBeenCalledTimes(1);
  expect(chat.result.current.errorMsg).toBeNull();
});

it.each([
  ['shows an error if it fails', new Error('x'), true],
  ['shows no error if moderation refuses it', new AuditRejectError(), false],
])('requests the greeting of a new group only once, and %s', async (_, error, isShown) => {
  updateGroup(GROUP, { kickoffPending: true });
  const chat = await open();
  await waitFor(() => expect(jobs).toHaveLength(1));
  const second = await open();
  await jobs[0]!.fail(error);
  expect(Boolean(chat.result.current.errorMsg)).toBe(isShown);
  expect(getGroupById(GROUP)).not.toHaveProperty('kickoffPending');
  second.unmount();
  await settle();
  expect(jobs).toHaveLength(1);
  expect(getGroupById(GROUP)?.interactionCount).toBeUndefined();
});

it('shows sent messages in the chat list, and sends nothing if the balance is too low', async () => {
  const chat = await open();
  const { handleSubmit, handleSendTap } = chat.result.current;
  expect(handleSubmit('hello', 1)).toBeUndefined();
  await act(async () => void handleSubmit('{"type":"sticker","id":"s"}', 2, MessageType.Sticker));
  expect(getGroupById(GROUP)?.lastMessageI18n).toEqual({ key: '[表情]' });
  await act(async () => handleSendTap({ type: 'tap', suffix: '!' }, { id: 'mia', name: 'Mia' }));
  const tapped = getGroupById(GROUP);
  expect(tapped?.lastMessageI18n?.params).toEqual({ name: 'Mia', suffix: '!' });
  expect(parseMessageContent(chat.result.current.messages.at(-1)!.content)).toMatchObject({
    groupTargetId: 'mia',
  });
  await waitFor(() => expect(jobs).toHaveLength(2));
});

it.each([
  ['a cat', 1],
  [' ', 0],
])('for an image with the description "%s", requests %i replies', async (completion, times) => {
  jest.mocked(pollResult).mockResolvedValue(completion);
  const chat = await open();
  await act(async () => {
    const picture = { type: 'user_image', imageUri: 'picked' } as const;
    await chat.result.current.handleSendRecognition(picture, { key: 'stored.jpg' });
  });
  expect(getGroupById(GROUP)?.lastMessageI18n).toEqual({ key: '[图片]' });
  await waitFor(() => expect(server.arrivedIds).toHaveLength(1));
  await settle();
  expect(jobs).toHaveLength(times);
});

it('removes a refused image from the chat list', async () => {
  jest.mocked(checkImage).mockResolvedValue({ success: false } as never);
  const chat = await open();
  await send(chat, 'hello');
  await act(async () => chat.result.current.handleSendImage('picked.jpg'));
  await waitFor(() => expect(getGroupById(GROUP)?.lastMessage).toBe('hello'));
  expect(chat.result.current.messages.at(-1)?.content).toContain('hello');
});

it('shows an older message in the chat list after all loaded messages were deleted', async () => {
  await MessageRepository.insertBatch(ROOM, createUserMessagesWithTimes(range(1, 25)));
  updateGroup(GROUP, { lastMessageTime: 25 });
  const chat = await open();
  const { messages, deleteMessage } = chat.result.current;
  await act(async () => messages.forEach(({ id }) => deleteMessage(id)));
  await waitFor(() => expect(getGroupById(GROUP)?.lastMessage).toBe('words of m5'));
});

it('a deletion in a closed chat keeps the preview of a message that arrives meanwhile', async () => {
  const [older, newer] = createUserMessagesWithTimes([5, 6]);
  const read = jest.spyOn(MessageRepository, 'getMessages').mockImplementationOnce(async () => {
    showAsLastGroupMessageInChatList(GROUP, newer!);
    return [older!];
  });
  await refreshLastGroupMessageInChatList(GROUP, new ChatController(ROOM));
  expect(read).toHaveBeenCalled();
  expect(getGroupById(GROUP)).toMatchObject({ lastMessage: 'words of m6', lastMessageTime: 6 });
});

it('records the pending reply as soon as a message is sent', async () => {
  const chat = await open();
  const storing = jest
    .spyOn(MessageRepository, 'insertBatch')
    .mockReturnValue(new Promise(() => undefined));
  let id: string | undefined;
  act(() => void (id = chat.result.current.handleSubmit('hello')));
  storing.mockRestore();
  expect(localStorage.getItem('due_replies_news')).toContain(id);
});

it.each([
  ['at once', false],
  ['late', true],
])(
  'fetches the reply that was pending when the app was closed, if the database opens %s',
  async (_, isLate) => {
    const [question] = createUserMessagesWithTimes([5], { content: 'hello' });
    await MessageRepository.insertBatch(ROOM, [question!]);
    if (isLate) await closeDatabase();
    recordPendingReply(ROOM, [question!]);
    const [due] = getDueReplies(ROOM, [question!]);
    await attemptReply(new ChatController(ROOM), due!, async ({ onJob }) => {
      onJob('submitted', 'paid');
      return { decision: 'retryByApp' };
    });

    const chat = await open();
    if (isLate) {
      await settle();
      await createTestDatabase();
      await MessageRepository.insertBatch(ROOM, [question!]);
      act(() => appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED));
    }
    await waitFor(() => expect(jobs).toHaveLength(1));
    expect(jest.mocked(getAiJson).mock.lastCall?.[3]).toMatchObject({
      jobId: 'paid',
      idempotencyKey: due!.id,
    });
    await jobs[0]!.reply(turn('r1', 'hi'));
    await waitFor(() => expect(shown(chat)).toEqual(['hello', 'hi']));
    // After a restart, the app uses this id to recognise that the reply has arrived.
    expect(chat.result.current.messages[1]!.id).toBe(deriveReplyMessageId('paid', 0));
    chat.unmount();
    await open();
    await settle();
    expect(jobs).toHaveLength(1);
  },
);

it('leaves the reply to another tab that has taken over the chats', async () => {
  const chat = await open();
  const job = await send(chat, 'hello');
  mockIsOtherTabActive = true;
  await job.reply(turn('r1', 'hi'));
  await waitFor(() => expect(chat.result.current.isTyping).toBe(false));
  mockIsOtherTabActive = false;
  expect(shown(chat)).toEqual(['hello']);
  expect(getDueReplies(ROOM, chat.result.current.messages)).toHaveLength(1);
});

it.each([undefined, 'm29'])(
  'opened at message %s, shows new messages that another screen has stored',
  async (initialMessageId) => {
    await MessageRepository.insertBatch(ROOM, createUserMessagesWithTimes(range(1, 30)));
    const chat = await open(initialMessageId);
    expect(shown(chat).at(-1)).toBe('words of m30');
    await MessageRepository.insertBatch(ROOM, createUserMessagesWithTimes([31]));
    await act(async () => mockFocusChanges.forEach((cover) => cover()));
    await waitFor(() => expect(shown(chat).at(-1)).toBe('words of m31'));
    expect(chat.result.current.hasNewer).toBe(false);
  },
);

const activeLeo = { memberId: 'bot-leo', memberType: 'BOT', status: 'ACTIVE' };

function serveMembers(read: () => Promise<object[]>): void {
  const { get } = apiClient;
  const getOrRead = async (path: string, query: object) =>
    path.endsWith('/members/members') ? { members: await read() } : get(path, query);
  Object.assign(apiClient, { get: getOrRead });
}

it('keeps a member who was invited while the members were loading', async () => {
  let answer = (_: object[]): void => undefined;
  serveMembers(() => new Promise((resolve) => (answer = resolve)));
  await open();
  const invited = [...members, { roleId: 'ida', name: 'Ida' }];
  act(() => updateGroup(GROUP, { members: invited }));
  await act(async () => answer([activeLeo]));
  await settle();
  expect(getGroupById(GROUP)?.members).toEqual(invited);
});

it('leaves out deleted roles, and shows a message if no member is left', async () => {
  const tell = jest.spyOn(toast, 'error');
  let present = [activeLeo];
  serveMembers(async () => present);
  const chat = await open();
  await waitFor(() => expect(getGroupById(GROUP)?.members).toHaveLength(1));
  await (await send(chat, 'hello')).reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toEqual(['hello', 'hi']));
  expect(parseMessageContent(chat.result.current.messages[1]!.content)).toMatchObject({
    groupSenderId: 'leo',
  });
  chat.unmount();

  present = [];
  const later = await open();
  await waitFor(() => expect(getGroupById(GROUP)?.members).toEqual([]));
  await act(async () => void later.result.current.handleSubmit('anybody?'));
  await waitFor(() =>
    expect(tell).toHaveBeenLastCalledWith(expect.stringMatching(/^There are no/)),
  );
  // Without members, another attempt would not help, so no "Try again" is shown.
  expect(later.result.current.errorMsg).toBeNull();
  expect(jobs).toHaveLength(1);
});

it('keeps the sender of an edited message', async () => {
  const chat = await open();
  await (await send(chat, 'hello')).reply(turn('r1', 'hi'));
  await waitFor(() => expect(shown(chat)).toEqual(['hello', 'hi']));
  const { id } = chat.result.current.messages[1]!;
  await act(() => chat.result.current.editMessage(id, { type: 'text', content: 'hey' }));
  const spoken = { content: 'hey', url: 'a.mp3', remoteUrl: 'a.mp3' };
  await act(() => chat.result.current.convertToAudio(id, spoken));
  const kept = { type: 'voice_message', content: 'hey', groupSenderId: 'mia' };
  expect(parseMessageContent(chat.result.current.messages[1]!.content)).toMatchObject(kept);
  expect(parseMessageContent((await MessageRepository.getById(id))!.content)).toMatchObject(kept);
  await waitFor(() =>
    expect(server.messages.get(id)?.content).toMatchObject({ remoteUrl: 'a.mp3' }),
  );
});
