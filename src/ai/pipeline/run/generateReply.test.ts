import { AxiosError } from 'axios';
import { apiClient } from '@/core/api';
import { abortSession } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import {
  activeChatContactIdAtom,
  changeRole,
  chargePopupAtom,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  momentsAtom,
  store,
  unreadAtom,
} from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { getAiJson } from '../../jobs/completionJob';
import { AuditRejectError } from '../../jobs/jobErrors';
import { addRole, getRole, TestScreen, toReplyInput, userSays } from '../testing';
import type { GenerateOptions } from '../types';
import { generateReply } from './generateReply';
import { retryReply } from './retryReply';

jest.mock('../../jobs/completionJob', () => ({ getAiJson: jest.fn() }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn(), put: jest.fn(), delete: jest.fn() },
}));

const mockNetwork = { isOnline: true };
jest.mock('@/platform/network/connection', () => ({
  isConnected: async () => mockNetwork.isOnline,
  subscribeNetwork: () => () => undefined,
}));

const askModel = jest.mocked(getAiJson);
const api = jest.mocked(apiClient);

const texts = (...contents: string[]) =>
  JSON.stringify(contents.map((content) => ({ type: 'text', content })));
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** A model that thinks until it is told what to say. */
function thinkingModel() {
  let settle!: { say: (reply: string) => void; fail: (error: Error) => void };
  askModel.mockImplementationOnce(() => new Promise((say, fail) => void (settle = { say, fail })));
  return { say: (reply: string) => settle.say(reply), fail: (error: Error) => settle.fail(error) };
}

function openChat(fields: Partial<Contact> = {}, messages: LocalMessage[] = [userSays('Hi')]) {
  const contact = addRole(fields);
  const screen = new TestScreen(contact.id, messages);
  const input = toReplyInput(contact, messages);
  const generate = (options?: GenerateOptions) => generateReply(input, options);
  const getStored = () => MessageRepository.getAllMessages(contact.id);
  return { contact, screen, input, generate, getStored };
}

beforeEach(async () => {
  jest.useFakeTimers();
  jest.resetAllMocks();
  api.get.mockResolvedValue([]);
  store.set(configAtom, DEFAULT_CHAT_CONFIG);
  store.set(unreadAtom, []);
  store.set(activeChatContactIdAtom, null);
  await startFreshDatabase();
});
afterEach(() => jest.useRealTimers());

/** Lets a reply and everything that it waits for go by. */
async function answer(run: Promise<unknown>): Promise<void> {
  await pass(60000);
  await run;
}

it('shows the bubbles of a reply one after another, each stored before', async () => {
  const { contact, screen, generate, getStored } = openChat();
  const model = thinkingModel();
  const run = generate();
  await pass(0);
  expect(screen).toMatchObject({ status: 'streaming', unreadIds: [] });

  model.say(texts('Hey', 'x'.repeat(10), 'Bye'));
  await run;
  const stored = (await getStored()).map(({ id }) => id);
  expect(stored).toHaveLength(3);
  expect(screen.texts).toEqual(['Hi']);
  await pass(0);
  expect(screen.texts).toEqual(['Hi', 'Hey']);
  await pass(1249);
  expect(screen.texts).toHaveLength(2);
  await pass(1);
  expect(screen.texts).toHaveLength(3);
  expect(screen.status).toBe('streaming');
  await pass(800);
  expect(screen.status).toBe('streamed');
  expect(screen.messages.slice(1).map(({ id }) => id)).toEqual(stored);
  expect(getRole(contact.id)?.interactionCount).toBe(1);
});

it('shows a reply after the one that is being shown, in the order of the store', async () => {
  const { screen, generate, getStored } = openChat();
  askModel.mockResolvedValueOnce(texts('A1', 'A2', 'A3')).mockResolvedValueOnce(texts('B1', 'B2'));
  const runs = [generate(), generate()];
  await pass(60000);
  await Promise.all(runs);
  expect(screen.texts).toEqual(['Hi', 'A1', 'A2', 'A3', 'B1', 'B2']);
  expect((await getStored()).map(({ id }) => id)).toEqual(
    screen.messages.slice(1).map(({ id }) => id),
  );
});

describe('a chat that is closed', () => {
  it('keeps the bubbles that were still to come', async () => {
    const { contact, screen, generate, getStored } = openChat();
    askModel.mockResolvedValue(texts('One', 'Two', 'Three'));
    void generate();
    await pass(0);
    screen.close();
    await pass(10000);
    expect(screen.texts).toEqual(['Hi', 'One']);
    expect(await getStored()).toHaveLength(3);
    expect(new TestScreen(contact.id).status).toBe('streamed');
  });

  it('gets its reply into the chat list', async () => {
    const { contact, screen, generate, getStored } = openChat();
    const model = thinkingModel();
    const run = generate();
    screen.close();
    await pass(0);
    model.say(texts('One', 'Two'));
    await run;
    expect(await getStored()).toHaveLength(2);
    expect(getRole(contact.id)?.lastMessage).toBe('Two');
    expect(store.get(unreadAtom)).toMatchObject([{ contactId: contact.id, count: 2 }]);
  });

  it('shows the reply once when it is opened again', async () => {
    const { contact, screen, generate, getStored } = openChat();
    const model = thinkingModel();
    const run = generate();
    screen.close();
    const reopened = new TestScreen(contact.id);
    expect(reopened.status).toBe('streaming');
    await pass(0);
    model.say(texts('One', 'Two'));
    await run;
    // The screen reads the store while the bubbles are still to come.
    reopened.messages = await getStored();
    await pass(10000);
    expect(reopened).toMatchObject({ texts: ['One', 'Two'], status: 'streamed' });
  });

  it('tells of a failure when it is opened again', async () => {
    const { contact, screen, generate } = openChat();
    const model = thinkingModel();
    const run = generate();
    screen.close();
    await pass(0);
    model.fail(new Error('请求超时'));
    await run;
    expect(new TestScreen(contact.id).failure).not.toBeNull();
    expect(new TestScreen(contact.id).failure).toBeNull();
  });
});

it.each([
  ['immediately', {}, 2],
  ['wait', {}, 1],
  ['wait', { bypassConcurrentGuard: true }, 2],
] as const)(
  'answers a second message in the mode %s %j: %i replies',
  async (replyMode, options, replies) => {
    store.set(configAtom, { ...DEFAULT_CHAT_CONFIG, replyMode });
    const { contact, screen, input, generate } = openChat();
    const first = thinkingModel();
    const second = thinkingModel();
    const runs = [generate()];
    await pass(0);
    const next = userSays('Still there?');
    screen.setMessages((shown) => [...shown, next]);
    runs.push(generateReply(input, { newMsgs: [next], ...options }));
    await pass(0);
    expect(askModel).toHaveBeenCalledTimes(replies);
    if (replies === 2) {
      expect(JSON.stringify(askModel.mock.calls[1]![0])).toContain('Still there?');
      second.say(texts('To the second'));
      await pass(0);
      expect(screen.status).toBe('streaming');
    }
    first.say(texts('To the first'));
    await answer(Promise.all(runs));
    const outcomes = await Promise.all(runs);
    expect(outcomes.map(({ kind }) => kind)).toEqual([
      'answered',
      replies === 2 ? 'answered' : 'skipped',
    ]);
    expect(screen.status).toBe('streamed');
    expect(getRole(contact.id)?.interactionCount).toBe(replies);
  },
);

describe('a reply that goes wrong', () => {
  it('is rewritten by a model when nobody can read it', async () => {
    const { screen, generate } = openChat();
    askModel
      .mockResolvedValueOnce('Sure [smiles] {"type" "text"')
      .mockResolvedValueOnce(texts('Hey'));
    await answer(generate());
    expect(askModel.mock.calls[1]![2]).toBe('json_fix_free');
    expect(screen).toMatchObject({ texts: ['Hi', 'Hey'], failure: null });
  });

  const serverError = (code: number, message = 'Refused') =>
    new Error(message, { cause: { code } });

  it.each<[string, string | Error, RegExp]>([
    ['no JSON, twice', '[{"type" oops {', /could not be read/],
    ['nothing', '', /No reply came/],
    ['nothing that the role can do', '[{"type":"ban","offense_level":1}]', /No reply came/],
    ['no answer in time', new Error('请求超时'), /took too long/],
    ['a fault of the app', new TypeError('x is not a function'), /Something went wrong/],
    ['no network', new AxiosError('Kein Netz', 'ERR_NETWORK'), /check your network/i],
    ['settings that nobody could fetch', serverError(1213, 'BotSettingVersionConflict'), /updated/],
    ['a refused token', new Error('E4', { cause: { status: 401 } }), /sign in again/],
    ['a rejection by the content review', new AuditRejectError(), /did not pass review/],
    ["the server's reason", new Error('E17', { cause: { toast: 'Closed today' } }), /Closed today/],
  ])('tells the user of %s, and answers when asked again', async (_, outcome, words) => {
    const { screen, generate } = openChat();
    askModel.mockImplementation(async () => {
      if (outcome instanceof Error) throw outcome;
      return outcome;
    });
    await answer(generate());
    expect(screen).toMatchObject({ status: 'error', texts: ['Hi'] });
    expect(screen.failure?.message).toMatch(words);

    askModel.mockImplementation(async () => texts('Hey'));
    await answer(generate());
    expect(screen).toMatchObject({ status: 'streamed', texts: ['Hi', 'Hey'] });
  });

  it.each([
    ['shows its failure offline', false, false, undefined, 'failed'],
    ['shows nothing offline if it is asked for again', false, true, 'submitted', 'offline'],
    ['shows nothing offline if it was never ordered', false, true, undefined, 'offline'],
    ['shows offline that the server has refused it', false, true, 'ended', 'failed'],
    ['shows its failure online, though it is asked for again', true, true, 'submitted', 'failed'],
  ] as const)('%s', async (_, isOnline, isRetriedWhenOnline, jobState, kind) => {
    const { screen, generate } = openChat();
    mockNetwork.isOnline = isOnline;
    askModel.mockImplementationOnce(async (_messages, _config, _type, options) => {
      if (jobState) options?.onJob?.(jobState);
      throw new Error('Network Error');
    });
    const run = generate({ isRetriedWhenOnline });
    await answer(run);
    mockNetwork.isOnline = true;
    expect(await run).toEqual(kind === 'offline' ? { kind } : { kind, jobState });
    expect(screen.status).toBe('error');
    expect(screen.failure === null).toBe(kind === 'offline');
  });

  it('says when the balance is used up, and opens the top-up', async () => {
    const tell = jest.spyOn(toast, 'error');
    store.set(chargePopupAtom, false);
    const { screen, generate } = openChat();
    askModel.mockRejectedValue(new Error('InsufficientBalance'));
    await answer(generate());
    expect(store.get(chargePopupAtom)).toBe(true);
    expect(tell).toHaveBeenCalledTimes(1);
    expect(screen.failure).toBeNull();
  });

  it.each<[Error, Partial<Contact>]>([
    [serverError(1211), { canChat: false, reviewStatus: 'INITIAL_REVIEW_REJECTED' }],
    [serverError(1212), { sourceDeleted: true }],
  ])('closes the chat of a role that is out of reach: %s', async (error, expected) => {
    const { contact, screen, generate } = openChat({ templateId: 'bot' });
    api.get.mockResolvedValue({
      id: 'bot',
      canChat: true,
      reviewStatus: 'INITIAL_REVIEW_REJECTED',
    });
    askModel.mockRejectedValue(error);
    await answer(generate());
    expect(getRole(contact.id)).toMatchObject(expected);
    expect(screen.failure).toBeNull();
  });

  it('asks for another persona when that was refused', async () => {
    const { screen, generate } = openChat();
    askModel.mockRejectedValue(serverError(1204));
    await answer(generate());
    expect(screen.failure?.isPersonaRefused).toBe(true);
  });
});

it('asks once more with the newest settings of a role, and keeps what changed meanwhile', async () => {
  const { contact, screen, generate } = openChat({ templateId: 'bot', settingVersion: 1 });
  api.get.mockResolvedValue({ id: 'bot', settingVersion: 2, nickname: 'Mia' });
  const model = thinkingModel();
  const run = generate();
  await pass(0);
  changeRole(contact.id, { status: 'busy' });
  askModel.mockResolvedValue(texts('Hey'));
  model.fail(new Error('BotSettingVersionConflict'));
  await answer(run);
  expect(askModel.mock.calls.map(([, , , options]) => options?.botSettingVersion)).toEqual([1, 2]);
  expect(getRole(contact.id)).toMatchObject({ settingVersion: 2, status: 'busy' });
  expect(screen.texts).toEqual(['Hi', 'Hey']);
});

it('drops a reply whose user has signed out', async () => {
  const { contact, input, screen, generate, getStored } = openChat();
  const model = thinkingModel();
  const run = generate();
  await pass(0);
  const before = getRole(contact.id);
  abortSession();
  model.say(
    JSON.stringify([
      { type: 'change_status', status_content: 'x', leave: true },
      { type: 'text', content: 'Hey' },
    ]),
  );
  await answer(run);
  expect(await run).toEqual({ kind: 'cancelled' });
  expect(screen).toMatchObject({ texts: ['Hi'], status: 'streamed', failure: null });
  expect(getRole(contact.id)).toEqual(before);
  expect(await getStored()).toEqual([]);
  expect(input.syncMultipleMessages).not.toHaveBeenCalled();
});

it('answers anew, and keeps the old answer until the new one is there', async () => {
  const question = userSays('Hi');
  const { contact, screen, input, getStored } = openChat({}, [question]);
  await MessageRepository.insert(contact.id, question);
  askModel.mockResolvedValueOnce(texts('Old', 'Older'));
  await pass(1);
  void generateReply(input);
  // One bubble is shown, the other is still to come.
  await pass(0);
  const retry = () => retryReply({ ...input, messages: screen.messages });
  const failing = thinkingModel();
  const first = retry();
  await pass(0);
  failing.fail(new Error('Network Error'));
  await answer(first);
  expect(screen.texts).toEqual(['Hi', 'Old', 'Older']);
  expect(screen.failure).toMatchObject({ isRetry: true });
  expect(await getStored()).toHaveLength(3);

  askModel.mockResolvedValueOnce(texts('New'));
  await answer(retry());
  expect(screen).toMatchObject({ texts: ['Hi', 'New'], status: 'streamed' });
  expect(await getStored()).toMatchObject([{ id: question.id }, { role: 'assistant' }]);
  expect(JSON.stringify(askModel.mock.lastCall![0])).not.toContain('Old');
});

it('knows what the role remembers, also on a device that has not seen its memories', async () => {
  const { generate } = openChat({ cid: 'fresh', serverId: 'bot' });
  const tea = { id: '1', content: 'Allergic to nuts', clientMemoryId: 'm', clientMemoryTs: 1 };
  api.get.mockImplementation(async (path) =>
    /memor/.test(path) ? { memories: [tea], hasMore: false } : [],
  );
  askModel.mockResolvedValue(texts('Hey'));
  await answer(generate());
  expect(JSON.stringify(askModel.mock.calls[0]![0])).toContain('Allergic to nuts');
});

describe('what a role does', () => {
  const act = (...actions: object[]) => askModel.mockResolvedValueOnce(JSON.stringify(actions));

  it('blocks the user, and forgives when it is asked to', async () => {
    // From a device whose clock is ahead.
    const question = { ...userSays('Hi'), createdAt: Date.now() + 3_600_000 };
    const { contact, screen, generate, input } = openChat({ serverId: 'bot' }, [question]);
    api.put.mockResolvedValue({ id: 'bot' });
    act({ type: 'ban', offense_level: 9 }, { type: 'text', content: 'Enough' });
    await answer(generate());
    expect(getRole(contact.id)?.blocked).toBe(true);
    expect(api.put).toHaveBeenCalledWith('/v1/bot/bot', { blocked: true }, expect.anything());
    expect(screen).toMatchObject({ texts: ['Hi'], status: 'streamed' });

    const blocked = { ...input, contact: getRole(contact.id)! };
    askModel.mockResolvedValueOnce('{"action":"keep_blocked"}');
    const run = generateReply(blocked);
    await answer(run);
    expect(await run).toEqual({ kind: 'decided' });
    expect(screen.texts).toEqual(['Hi']);
    askModel.mockResolvedValueOnce(
      '{"action":"unblock_and_reply","message":"Fine","status":"calm"}',
    );
    await answer(generateReply(blocked));
    expect(screen).toMatchObject({ texts: ['Hi', 'Fine'], status: 'streamed' });
    expect(screen.messages[1]!.createdAt).toBeGreaterThan(question.createdAt);
    expect(getRole(contact.id)).toMatchObject({ blocked: false, status: 'calm' });
  });

  it('stays friendly when the server does not hear of the block', async () => {
    const { contact, generate } = openChat({ serverId: 'bot' });
    api.put.mockRejectedValue(new Error('Network Error'));
    act({ type: 'ban', offense_level: 10 });
    await answer(generate());
    expect(getRole(contact.id)?.blocked).toBeFalsy();
  });

  it('changes its status without a word', async () => {
    const { contact, screen, generate } = openChat();
    act({ type: 'change_status', status_content: 'asleep', leave: true });
    await answer(generate());
    expect(getRole(contact.id)).toMatchObject({ status: 'asleep', isBusy: true });
    expect(screen).toMatchObject({ texts: ['Hi'], status: 'streamed' });
  });

  it('sends the stickers that the user keeps', async () => {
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
    await answer(generate());
    expect(screen.messages.slice(1).map(({ content }) => JSON.parse(content))).toMatchObject([
      { id: 'cats-1', image: 'p.png' },
      { id: 'own', name: 'wave', image: 'wave.png' },
    ]);
  });

  it('thinks in every third reply', async () => {
    store.set(momentsAtom, []);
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
    await answer(generate());
    expect(JSON.stringify(askModel.mock.calls[0]![0])).toContain('thoughts');
    expect(getRole(contact.id)).toMatchObject({
      tapSuffix: "'s hat",
      memoryList: [
        { content: 'has a cat', id: 'server-has a cat' },
        { content: 'likes tea', id: 'server-likes tea' },
      ],
    });
    expect(screen.messages[1]).toHaveProperty('showVoiceGuide', true);
    expect(store.get(momentsAtom)).toMatchObject([{ userId: contact.id, content: 'Rain again' }]);
  });
});
