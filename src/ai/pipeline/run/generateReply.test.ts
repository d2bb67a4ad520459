import { AxiosError } from 'axios';
import { apiClient } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import {
  activeChatContactIdAtom,
  atomStore,
  chargePopupAtom,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  momentsAtom,
  unreadAtom,
  updateRole,
} from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { getAiJson } from '../../jobs/completionJob';
import { AuditRejectError } from '../../jobs/jobErrors';
import {
  addContact,
  createUserMessage,
  FakeChatScreen,
  findContact,
  toReplyInput,
} from '../testing';
import type { GenerateOptions } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';
import { generateReply } from './generateReply';
import { retryReply } from './retryReply';

jest.mock('../../jobs/completionJob', () => ({ getAiJson: jest.fn() }));
jest.mock('@/core/diagnostics', () => ({
  ...jest.requireActual('@/core/diagnostics'),
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn(), put: jest.fn(), delete: jest.fn() },
}));

const mockNetwork = { isOnline: true, onCheck: () => {} };
jest.mock('@/platform/network/connection', () => ({
  async isConnected() {
    mockNetwork.onCheck();
    return mockNetwork.isOnline;
  },
  subscribeToConnectionChanges: () => () => undefined,
}));

const askModel = jest.mocked(getAiJson);
const api = jest.mocked(apiClient);

const texts = (...contents: string[]) =>
  JSON.stringify(contents.map((content) => ({ type: 'text', content })));
const advanceTime = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** Creates a model that answers only when the test calls `say` or `fail`. */
function createSlowModel() {
  let settle!: { say: (reply: string) => void; fail: (error: Error) => void };
  askModel.mockImplementationOnce(() => new Promise((say, fail) => void (settle = { say, fail })));
  return { say: (reply: string) => settle.say(reply), fail: (error: Error) => settle.fail(error) };
}

function openChat(
  fields: Partial<Contact> = {},
  messages: LocalMessage[] = [createUserMessage('Hi')],
) {
  const contact = addContact(fields);
  const screen = new FakeChatScreen(contact.id, messages);
  const input = toReplyInput(contact, messages);
  const generate = (options?: GenerateOptions) => generateReply(input, options);
  const getStored = () => MessageRepository.getAllMessages(contact.id);
  return { contact, screen, input, generate, getStored };
}

beforeEach(async () => {
  jest.useFakeTimers();
  jest.resetAllMocks();
  api.get.mockResolvedValue([]);
  atomStore.set(configAtom, DEFAULT_CHAT_CONFIG);
  atomStore.set(unreadAtom, []);
  atomStore.set(activeChatContactIdAtom, null);
  await createTestDatabase();
});
afterEach(() => jest.useRealTimers());

/** Waits until a reply has arrived and all its messages are shown. */
async function waitUntilReplyIsShown(run: Promise<unknown>): Promise<void> {
  await advanceTime(60000);
  await run;
}

it('stores all messages of a reply, then shows them one after another', async () => {
  const { contact, screen, generate, getStored } = openChat();
  const model = createSlowModel();
  const run = generate();
  await advanceTime(0);
  expect(screen).toMatchObject({ status: 'streaming', unreadIds: [] });

  model.say(texts('Hey', 'x'.repeat(10), 'Bye'));
  await run;
  const stored = (await getStored()).map(({ id }) => id);
  expect(stored).toHaveLength(3);
  expect(screen.texts).toEqual(['Hi']);
  await advanceTime(0);
  expect(screen.texts).toEqual(['Hi', 'Hey']);
  await advanceTime(1249);
  expect(screen.texts).toHaveLength(2);
  await advanceTime(1);
  expect(screen.texts).toHaveLength(3);
  expect(screen.status).toBe('streaming');
  await advanceTime(800);
  expect(screen.status).toBe('streamed');
  expect(screen.messages.slice(1).map(({ id }) => id)).toEqual(stored);
  expect(findContact(contact.id)?.interactionCount).toBe(1);
});

it('shows a second reply after the first one, in the order of the database', async () => {
  const { screen, generate, getStored } = openChat();
  askModel.mockResolvedValueOnce(texts('A1', 'A2', 'A3')).mockResolvedValueOnce(texts('B1', 'B2'));
  const runs = [generate(), generate()];
  await advanceTime(60000);
  await Promise.all(runs);
  expect(screen.texts).toEqual(['Hi', 'A1', 'A2', 'A3', 'B1', 'B2']);
  expect((await getStored()).map(({ id }) => id)).toEqual(
    screen.messages.slice(1).map(({ id }) => id),
  );
});

describe('a chat that is closed during a reply', () => {
  it('keeps the messages that have not appeared yet', async () => {
    const { contact, screen, generate, getStored } = openChat();
    askModel.mockResolvedValue(texts('One', 'Two', 'Three'));
    void generate();
    await advanceTime(0);
    screen.close();
    await advanceTime(10000);
    expect(screen.texts).toEqual(['Hi', 'One']);
    expect(await getStored()).toHaveLength(3);
    expect(new FakeChatScreen(contact.id).status).toBe('streamed');
  });

  it('shows the reply in the chat list', async () => {
    const { contact, screen, generate, getStored } = openChat();
    const model = createSlowModel();
    const run = generate();
    screen.close();
    await advanceTime(0);
    model.say(texts('One', 'Two'));
    await run;
    expect(await getStored()).toHaveLength(2);
    expect(findContact(contact.id)?.lastMessage).toBe('Two');
    expect(atomStore.get(unreadAtom)).toMatchObject([{ contactId: contact.id, count: 2 }]);
  });

  it('shows the reply once when it is reopened', async () => {
    const { contact, screen, generate, getStored } = openChat();
    const model = createSlowModel();
    const run = generate();
    screen.close();
    const reopened = new FakeChatScreen(contact.id);
    expect(reopened.status).toBe('streaming');
    await advanceTime(0);
    model.say(texts('One', 'Two'));
    await run;
    // The reopened screen loads all messages from the database while the reply is still being
    // shown.
    reopened.messages = await getStored();
    await advanceTime(10000);
    expect(reopened).toMatchObject({ texts: ['One', 'Two'], status: 'streamed' });
  });

  it('shows a failure when it is reopened', async () => {
    const { contact, screen, generate } = openChat();
    const model = createSlowModel();
    const run = generate();
    screen.close();
    await advanceTime(0);
    model.fail(new Error('请求超时'));
    await run;
    expect(new FakeChatScreen(contact.id).failure).not.toBeNull();
    expect(new FakeChatScreen(contact.id).failure).toBeNull();
  });
});

it.each([
  ['immediately', {}, 2],
  ['wait', {}, 1],
  ['wait', { bypassConcurrentGuard: true }, 2],
] as const)(
  'replies to two messages in the reply mode "%s" with the options %j: %i replies',
  async (replyMode, options, replies) => {
    atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, replyMode });
    const { contact, screen, input, generate } = openChat();
    const first = createSlowModel();
    const second = createSlowModel();
    const runs = [generate()];
    await advanceTime(0);
    const next = createUserMessage('Still there?');
    screen.setMessages((shown) => [...shown, next]);
    runs.push(generateReply(input, { newMsgs: [next], ...options }));
    await advanceTime(0);
    expect(askModel).toHaveBeenCalledTimes(replies);
    if (replies === 2) {
      expect(JSON.stringify(askModel.mock.calls[1]![0])).toContain('Still there?');
      second.say(texts('To the second'));
      await advanceTime(0);
      expect(screen.status).toBe('streaming');
    }
    first.say(texts('To the first'));
    await waitUntilReplyIsShown(Promise.all(runs));
    const outcomes = await Promise.all(runs);
    expect(outcomes.map(({ kind }) => kind)).toEqual([
      'replied',
      replies === 2 ? 'replied' : 'busy',
    ]);
    expect(screen.status).toBe('streamed');
    expect(findContact(contact.id)?.interactionCount).toBe(replies);
  },
);

describe('a failed reply', () => {
  it.each([
    ['a list of actions', 1, '一个 JSON 数组'],
    ['an object with thoughts', 2, '一个 JSON 对象'],
  ])('is repaired by a model if %s cannot be parsed', async (_, interactionCount, format) => {
    const { screen, generate } = openChat({ interactionCount });
    askModel
      .mockResolvedValueOnce('Sure [smiles] {"type" "text"')
      .mockResolvedValueOnce(texts('Hey'));
    await waitUntilReplyIsShown(generate());
    expect(askModel.mock.calls[1]![2]).toBe('json_fix_free');
    expect(askModel.mock.calls[1]![0][0]!.content).toContain(format);
    expect(screen).toMatchObject({ texts: ['Hi', 'Hey'], failure: null });
  });

  const serverError = (code: number, message = 'Refused') =>
    new Error(message, { cause: { code } });

  it.each<[string, string | Error, RegExp]>([
    ['an unreadable reply that cannot be repaired', '[{"type" oops {', /could not be read/],
    ['an empty reply', '', /No reply came/],
    ['a reply without any valid action', '[{"type":"ban","offense_level":1}]', /No reply came/],
    ['a timeout', new Error('请求超时'), /took too long/],
    ['a bug in the app', new TypeError('x is not a function'), /Something went wrong/],
    ['a lost network', new AxiosError('Kein Netz', 'ERR_NETWORK'), /check your network/i],
    [
      'outdated role settings that cannot be updated',
      serverError(1213, 'BotSettingVersionConflict'),
      /updated/,
    ],
    ['an expired token', new Error('E4', { cause: { status: 401 } }), /sign in again/],
    ['a rejection by the content review', new AuditRejectError(), /did not pass review/],
    [
      'a refusal with a reason from the server',
      new Error('E17', { cause: { toast: 'Closed today' } }),
      /Closed today/,
    ],
  ])('shows the user %s, and can be retried', async (_, outcome, words) => {
    const { screen, generate } = openChat();
    askModel.mockImplementation(async () => {
      if (outcome instanceof Error) throw outcome;
      return outcome;
    });
    await waitUntilReplyIsShown(generate());
    expect(screen).toMatchObject({ status: 'error', texts: ['Hi'] });
    expect(screen.failure?.message).toMatch(words);

    askModel.mockImplementation(async () => texts('Hey'));
    await waitUntilReplyIsShown(generate());
    expect(screen).toMatchObject({ status: 'streamed', texts: ['Hi', 'Hey'] });
  });

  it.each([
    ['is shown offline if the caller does not retry', false, false, undefined, 'failed'],
    ['is not shown offline if the caller retries', false, true, 'submitted', 'offline'],
    [
      'is not shown offline before the order, if the caller retries',
      false,
      true,
      undefined,
      'offline',
    ],
    ['is shown offline if the server has refused the reply', false, true, 'ended', 'failed'],
    ['is shown online, even if the caller retries', true, true, 'submitted', 'failed'],
  ] as const)('%s', async (_, isOnline, isRetriedWhenOnline, jobState, kind) => {
    const { screen, generate } = openChat();
    mockNetwork.isOnline = isOnline;
    askModel.mockImplementationOnce(async (_messages, _config, _type, options) => {
      if (jobState) options?.onJob?.(jobState);
      throw new Error('Network Error');
    });
    const run = generate({ isRetriedWhenOnline });
    await waitUntilReplyIsShown(run);
    mockNetwork.isOnline = true;
    expect(await run).toEqual(kind === 'offline' ? { kind } : { kind, jobState });
    expect(screen.status).toBe('error');
    expect(screen.failure === null).toBe(kind === 'offline');
  });

  it('is not shown if the user clears the chat while the app checks the network', async () => {
    const { contact, screen, generate } = openChat();
    askModel.mockRejectedValue(new Error('Network Error'));
    mockNetwork.onCheck = () => getActiveChatReplies(contact.id).stopAll();
    const run = generate({ isRetriedWhenOnline: true });
    await waitUntilReplyIsShown(run);
    mockNetwork.onCheck = () => {};
    expect(await run).toMatchObject({ kind: 'cancelled' });
    expect(screen).toMatchObject({ status: 'streamed', failure: null });
  });

  it('opens the top-up dialog if the balance is too low', async () => {
    const tell = jest.spyOn(toast, 'error');
    atomStore.set(chargePopupAtom, false);
    const { screen, generate } = openChat();
    askModel.mockRejectedValue(new Error('InsufficientBalance'));
    await waitUntilReplyIsShown(generate());
    expect(atomStore.get(chargePopupAtom)).toBe(true);
    expect(tell).toHaveBeenCalledTimes(1);
    expect(screen.failure).toBeNull();
  });

  it.each<[Error, Partial<Contact>]>([
    [serverError(1211), { canChat: false, reviewStatus: 'INITIAL_REVIEW_REJECTED' }],
    [serverError(1212), { sourceDeleted: true }],
  ])('closes the chat of a role that is no longer available: %s', async (error, expected) => {
    const { contact, screen, generate } = openChat({ templateId: 'bot' });
    api.get.mockResolvedValue({
      id: 'bot',
      canChat: true,
      reviewStatus: 'INITIAL_REVIEW_REJECTED',
    });
    askModel.mockRejectedValue(error);
    await waitUntilReplyIsShown(generate());
    expect(findContact(contact.id)).toMatchObject(expected);
    expect(screen.failure).toBeNull();
  });

  it('asks the user to change a persona that was refused', async () => {
    const { screen, generate } = openChat();
    askModel.mockRejectedValue(serverError(1204));
    await waitUntilReplyIsShown(generate());
    expect(screen.failure?.isPersonaRefused).toBe(true);
  });
});

it('updates outdated settings of a role and retries, without losing changes made meanwhile', async () => {
  const { contact, screen, generate } = openChat({ templateId: 'bot', settingVersion: 1 });
  api.get.mockResolvedValue({ id: 'bot', settingVersion: 2, nickname: 'Mia' });
  const model = createSlowModel();
  const run = generate();
  await advanceTime(0);
  updateRole(contact.id, { status: 'busy' });
  askModel.mockResolvedValue(texts('Hey'));
  model.fail(new Error('BotSettingVersionConflict'));
  await waitUntilReplyIsShown(run);
  expect(askModel.mock.calls.map(([, , , options]) => options?.botSettingVersion)).toEqual([1, 2]);
  expect(findContact(contact.id)).toMatchObject({ settingVersion: 2, status: 'busy' });
  expect(screen.texts).toEqual(['Hi', 'Hey']);
});

it('drops a reply if the user signs out meanwhile', async () => {
  const { contact, input, screen, generate, getStored } = openChat();
  const model = createSlowModel();
  const run = generate();
  await advanceTime(0);
  const before = findContact(contact.id);
  abortAllRunningTasksOfSession();
  model.say(
    JSON.stringify([
      { type: 'change_status', status_content: 'x', leave: true },
      { type: 'text', content: 'Hey' },
    ]),
  );
  await waitUntilReplyIsShown(run);
  expect(await run).toEqual({ kind: 'cancelled' });
  expect(screen).toMatchObject({ texts: ['Hi'], status: 'streamed', failure: null });
  expect(findContact(contact.id)).toEqual(before);
  expect(await getStored()).toEqual([]);
  expect(input.syncMultipleMessages).not.toHaveBeenCalled();
});

it('replaces a reply, but keeps the old one until the new one has arrived', async () => {
  const question = createUserMessage('Hi');
  const { contact, screen, input, getStored } = openChat({}, [question]);
  await MessageRepository.insert(contact.id, question);
  askModel.mockResolvedValueOnce(texts('Old', 'Older'));
  await advanceTime(1);
  void generateReply(input);
  // Wait until the chat shows the first message of the reply, but not the second one.
  await advanceTime(0);
  const retry = () => retryReply({ ...input, messages: screen.messages });
  const failing = createSlowModel();
  const first = retry();
  await advanceTime(0);
  failing.fail(new Error('Network Error'));
  await waitUntilReplyIsShown(first);
  expect(screen.texts).toEqual(['Hi', 'Old', 'Older']);
  expect(screen.failure).toMatchObject({ isRetry: true });
  expect(await getStored()).toHaveLength(3);

  askModel.mockResolvedValueOnce(texts('New'));
  await waitUntilReplyIsShown(retry());
  expect(screen).toMatchObject({ texts: ['Hi', 'New'], status: 'streamed' });
  expect(await getStored()).toMatchObject([{ id: question.id }, { role: 'assistant' }]);
  expect(JSON.stringify(askModel.mock.lastCall![0])).not.toContain('Old');
});

it("fetches the role's memories for the prompt if the device has none", async () => {
  const { generate } = openChat({ cid: 'fresh', serverId: 'bot' });
  const tea = { id: '1', content: 'Allergic to nuts', clientMemoryId: 'm', clientMemoryTs: 1 };
  api.get.mockImplementation(async (path) =>
    /memor/.test(path) ? { memories: [tea], hasMore: false } : [],
  );
  askModel.mockResolvedValue(texts('Hey'));
  await waitUntilReplyIsShown(generate());
  expect(JSON.stringify(askModel.mock.calls[0]![0])).toContain('Allergic to nuts');
});

describe('actions of a role', () => {
  const act = (...actions: object[]) => askModel.mockResolvedValueOnce(JSON.stringify(actions));

  it('blocks the user, and later decides to unblock', async () => {
    // Give the question a time in the future, as if it came from a device whose clock is ahead.
    const question = { ...createUserMessage('Hi'), createdAt: Date.now() + 3_600_000 };
    const { contact, screen, generate, input } = openChat({ serverId: 'bot' }, [question]);
    api.put.mockResolvedValue({ id: 'bot' });
    act({ type: 'ban', offense_level: 9 }, { type: 'text', content: 'Enough' });
    const blocking = generate();
    await waitUntilReplyIsShown(blocking);
    expect(await blocking).toEqual({ kind: 'blockedUser' });
    expect(findContact(contact.id)?.blocked).toBe(true);
    expect(api.put).toHaveBeenCalledWith('/v1/bot/bot', { blocked: true }, expect.anything());
    expect(screen).toMatchObject({ texts: ['Hi'], status: 'streamed' });

    const blocked = { ...input, contact: findContact(contact.id)! };
    askModel.mockResolvedValueOnce('{"action":"keep_blocked"}');
    const run = generateReply(blocked);
    await waitUntilReplyIsShown(run);
    expect(await run).toEqual({ kind: 'decided' });
    expect(screen.texts).toEqual(['Hi']);
    askModel.mockResolvedValueOnce(
      '{"action":"unblock_and_reply","message":"Fine","status":"calm"}',
    );
    await waitUntilReplyIsShown(generateReply(blocked));
    expect(screen).toMatchObject({ texts: ['Hi', 'Fine'], status: 'streamed' });
    expect(screen.messages[1]!.createdAt).toBeGreaterThan(question.createdAt);
    expect(findContact(contact.id)).toMatchObject({ blocked: false, status: 'calm' });
  });

  it('reverts the block if the server cannot store it', async () => {
    const { contact, generate } = openChat({ serverId: 'bot' });
    api.put.mockRejectedValue(new Error('Network Error'));
    act({ type: 'ban', offense_level: 10 });
    await waitUntilReplyIsShown(generate());
    expect(findContact(contact.id)?.blocked).toBeFalsy();
  });

  it('changes its status without a message', async () => {
    const { contact, screen, generate } = openChat();
    act({ type: 'change_status', status_content: 'asleep', leave: true });
    await waitUntilReplyIsShown(generate());
    expect(findContact(contact.id)).toMatchObject({ status: 'asleep', isBusy: true });
    expect(screen).toMatchObject({ texts: ['Hi'], status: 'streamed' });
  });

  it("sends stickers from the user's collections", async () => {
    const { screen, generate } = openChat();
    queryClient.setQueryData(
      [queryKeys.customStickers],
      [
        { id: 'own', name: 'wave', image: 'wave.png' },
        { id: 'cats', name: 'Cats', image: 'cover.png', source: 'official' },
      ],
    );
    const category = (id: string) => ({
      id,
      name: id,
      image: '',
      stickers: [{ id: `${id}-1`, name: `${id} purrs`, image: 'p.png' }],
    });
    queryClient.setQueryData([queryKeys.remoteStickers], {
      categories: [category('cats'), category('dogs')],
    });
    act(
      { type: 'sticker', name: 'cats purrs' },
      { type: 'sticker', id: 'own', name: '?' },
      { type: 'sticker', name: 'dogs purrs' },
    );
    await waitUntilReplyIsShown(generate());
    expect(screen.messages.slice(1).map(({ content }) => JSON.parse(content))).toMatchObject([
      { id: 'cats-1', image: 'p.png' },
      { id: 'own', name: 'wave', image: 'wave.png' },
    ]);
  });

  it('has thoughts in every third reply', async () => {
    atomStore.set(momentsAtom, []);
    const { contact, screen, generate } = openChat({
      interactionCount: 2,
      cid: 'c',
      serverId: 'bot',
    });
    api.post.mockImplementation(async (path, body) =>
      path.endsWith('check')
        ? { isApproved: !JSON.stringify(body).includes('secret') }
        : { ...(body as object), id: `server-${(body as { content: string }).content}` },
    );
    const memory = (memory_content: string, importance_score = 6) => ({
      type: 'create_memory',
      memory_content,
      importance_score,
    });
    const reply = {
      messages: [{ type: 'text', content: 'Hey' }],
      thoughts: [
        memory('likes tea'),
        memory('a secret'),
        memory('yawned', 5.9),
        memory('has a cat'),
        { type: 'change_tap_suffix', suffix: "'s hat" },
        { type: 'wx_post_draft', post_content: 'Rain again', share_worthy: 8 },
      ],
    };
    askModel.mockResolvedValue(JSON.stringify(reply));
    await waitUntilReplyIsShown(generate());
    expect(JSON.stringify(askModel.mock.calls[0]![0])).toContain('thoughts');
    expect(findContact(contact.id)).toMatchObject({
      tapSuffix: "'s hat",
      memoryList: [
        { content: 'has a cat', id: 'server-has a cat' },
        { content: 'likes tea', id: 'server-likes tea' },
      ],
    });
    expect(screen.messages[1]).toHaveProperty('showVoiceGuide', true);
    expect(atomStore.get(momentsAtom)).toMatchObject([
      { userId: contact.id, content: 'Rain again' },
    ]);
  });

  it('does not seem to fail if an error occurs after its messages were stored', async () => {
    atomStore.set(momentsAtom, []);
    const { screen, generate } = openChat({ interactionCount: 2 });
    const messages = [{ type: 'text', content: 'Hey' }];
    const reflection = [{ type: 'wx_like', id: 'm' }];
    askModel.mockResolvedValue(JSON.stringify({ messages, thoughts: [], reflection }));
    atomStore.set(momentsAtom, null as never);
    const run = generate();
    await waitUntilReplyIsShown(run);
    atomStore.set(momentsAtom, []);
    expect(reportError).toHaveBeenCalledTimes(1);
    expect(await run).toEqual({ kind: 'replied' });
    expect(screen).toMatchObject({ texts: ['Hi', 'Hey'], status: 'streamed', failure: null });
  });
});
