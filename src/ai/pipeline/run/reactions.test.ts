import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfChat, abortAllRunningTasksOfSession } from '@/core/events';
import {
  atomStore,
  fixedRedPacketTriggerAtom,
  getContacts,
  momentsAtom,
  pendingBubbleChangeAtom,
  resetAll,
  setContacts,
  setImmersiveRoleplayEnabled,
} from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/createPersistedAtom';
import type { Contact, LocalMessage, MessageRecalledByUser, MomentItem } from '@/model';
import { MessageRepository } from '@/store';
import { getDatabase } from '@/store/db/connection';
import { createTestDatabase } from '@/store/db/testing';
import { storeQueuedChangesInDatabase } from '@/store/sync/writeMessagesToDatabase';
import { buildRecalledMessageAction, buildRecallReactionPrompt } from '../../recall';
import type { GetAiJsonFunction } from '../../jobs/completionJob';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { createMessage } from '../delivery/createMessage';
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
import { handleGenerateFixedRedPacket } from './handleGenerateFixedRedPacket';
import { handleRecallReaction } from './handleRecallReaction';
import { retryReply } from './retryReply';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn(), put: jest.fn(), delete: jest.fn() },
}));
const api = jest.mocked(apiClient);

type Model = (request: readonly AiRequestMessage[]) => string | Promise<string>;

const say = (...contents: string[]) =>
  JSON.stringify(contents.map((content) => ({ type: 'text', content })));
const advanceTime = (ms = 60_000) => jest.advanceTimersByTimeAsync(ms);

/**
 * Opens a chat with a fake model. The model returns the answers that were passed to `answerWith`,
 * one after another. An answer is a text, or a function that receives the request.
 */
async function openChat(messages: LocalMessage[], fields: Partial<Contact> = {}) {
  const contact = addContact(fields);
  await MessageRepository.insertBatch(contact.id, messages);
  const screen = new FakeChatScreen(contact.id, messages);
  const answers: Model[] = [];
  const askModel = jest.fn(async (request: readonly AiRequestMessage[]) =>
    answers.shift()!(request),
  );
  const getInput = () => ({
    ...toReplyInput(findContact(contact.id)!, screen.messages),
    askModel: askModel as never,
  });
  return {
    id: contact.id,
    screen,
    askModel,
    getInput,
    answerWith: (...given: (string | Model)[]) =>
      answers.push(...given.map((one) => (typeof one === 'string' ? () => one : one))),
    generate: (options?: GenerateOptions) => generateReply(getInput(), options),
    getStored: () => MessageRepository.getAllMessages(contact.id),
    getLastRequest: () => askModel.mock.lastCall![0].map(({ content }) => content).join('\n'),
  };
}

/** Creates an answer that the model gives when the test calls `give`. */
function createLateAnswer() {
  let give!: (answer: string) => void;
  const answer = new Promise<string>((resolve) => (give = resolve));
  return { model: () => answer, give };
}

beforeEach(async () => {
  jest.useFakeTimers();
  jest.resetAllMocks();
  api.get.mockResolvedValue([]);
  atomStore.set(momentsAtom, []);
  await createTestDatabase();
});
afterEach(() => jest.useRealTimers());

describe('a transfer of the user', () => {
  const transfer = () =>
    createMessage(
      'user',
      JSON.stringify({ type: 'transfer', id: 't', amount: 5200, status: 'pending', note: 'tea' }),
    );
  const statusOf = ({ content }: LocalMessage) => JSON.parse(content).status as string;

  it.each([
    '{"action":"accept","messages":["Thanks!"," "]}',
    '{"action":"accept","messages":"Thanks!"}',
    '{"action":"accept","message":"Thanks!"}',
  ])('is accepted with a message: %s', async (decision) => {
    const sent = transfer();
    const { generate, answerWith, screen, getStored } = await openChat([sent]);
    answerWith(decision);
    const onStored = jest.fn();
    await generate({ onStored });
    expect((await getStored()).map(statusOf)).toEqual(['received', 'received', undefined]);
    await advanceTime();
    expect(screen.messages.map(statusOf)).toEqual(['received', 'received', undefined]);
    expect(screen).toMatchObject({ status: 'streamed', failure: null });
    expect(onStored).toHaveBeenCalledTimes(1);
  });

  it.each(['{"action":"accept"}', '```json\n{"action":"accept","messages":["ok"]}\n```'])(
    "is rejected if the model's decision has no message or is invalid: %s",
    async (answer) => {
      const { generate, answerWith, getStored } = await openChat([transfer()]);
      answerWith(answer);
      await generate();
      expect((await getStored()).map(statusOf)).toEqual(['rejected', 'rejected']);
    },
  );

  it('is decided in the next reply if the decision fails', async () => {
    const sent = transfer();
    const { generate, answerWith, screen, getStored, askModel } = await openChat([sent]);
    const fail: Model = () => Promise.reject(new Error('Network Error'));
    answerWith(fail);
    expect(await generate()).toEqual({ kind: 'postponed' });
    expect(screen).toMatchObject({ status: 'streamed', failure: null });
    expect((await getStored()).map(statusOf)).toEqual(['pending']);

    await advanceTime(1);
    screen.setMessages((shown) => [...shown, createUserMessage('Did you get it?')]);
    answerWith('{"action":"reject","messages":["Keep it"]}', say('I did'));
    const run = generate();
    await advanceTime();
    await run;
    expect(screen.texts).toEqual([undefined, 'Did you get it?', undefined, 'Keep it', 'I did']);
    expect(statusOf(screen.messages[0]!)).toBe('rejected');
    expect(askModel).toHaveBeenCalledTimes(3);
  });

  it('is decided only once, even if another reply starts meanwhile', async () => {
    const sent = transfer();
    const { generate, answerWith, screen, askModel } = await openChat([sent]);
    const decision = createLateAnswer();
    answerWith(decision.model, say('Wait'));
    const runs = [generate()];
    await advanceTime(1);
    screen.setMessages((shown) => [...shown, createUserMessage('Hello?')]);
    runs.push(generate());
    await advanceTime(10);
    decision.give('{"action":"accept","messages":["Thanks"]}');
    await advanceTime();
    await Promise.all(runs);
    expect(askModel).toHaveBeenCalledTimes(2);
    expect(screen.texts).toEqual([undefined, 'Hello?', 'Wait', undefined, 'Thanks']);
  });

  it.each([
    [
      'is decided even if the user recalls the next message during an earlier decision',
      (chatId: string, questionId: string) =>
        getActiveChatReplies(chatId).deleteRepliesTo(questionId, []),
      ['received', 'received'],
      [true, false],
    ],
    [
      'is not decided if the chat is cleared during an earlier decision',
      (chatId: string) => {
        getActiveChatReplies(chatId).stopAll();
        abortAllRunningTasksOfChat(chatId);
      },
      ['pending', 'pending'],
      [true],
    ],
  ])('%s', async (_, interrupt, statuses, requestsWithQuestion) => {
    const transfers = [transfer(), transfer()];
    await advanceTime(1);
    const question = createUserMessage('I love you');
    const chat = await openChat([...transfers, question]);
    const decision = createLateAnswer();
    chat.answerWith(decision.model, '{"action":"accept","messages":["Thanks"]}');
    const run = chat.generate();
    await advanceTime(1);
    interrupt(chat.id, question.id);
    decision.give('{"action":"accept","messages":["Thanks"]}');
    await advanceTime();
    expect(await run).toMatchObject({ kind: 'cancelled' });
    expect((await chat.getStored()).map(statusOf).slice(0, 2)).toEqual(statuses);
    const requests = chat.askModel.mock.calls.map(([request]) => JSON.stringify(request));
    expect(requests.map((text) => text.includes('love'))).toEqual(requestsWithQuestion);
  });

  it('is decided without a text that the user recalls while the chat is being read', async () => {
    const sent = transfer();
    await advanceTime(1);
    const question = createUserMessage('I love you');
    const chat = await openChat([sent, question]);
    chat.answerWith('{"action":"accept","messages":["Thanks"]}');
    const run = chat.generate();
    getActiveChatReplies(chat.id).deleteRepliesTo(question.id, []);
    await advanceTime();
    await run;
    expect(chat.getLastRequest()).not.toContain('love');
  });

  it('hides a text from the reply that the user recalls during the decision', async () => {
    const sent = transfer();
    await advanceTime(1);
    const question = createUserMessage('I love you');
    const chat = await openChat([sent, question]);
    // A recall does not cancel replies about an event, such as a new design of the chat bubbles.
    atomStore.set(pendingBubbleChangeAtom, { contactId: chat.id, name: 'Clear sky' });
    const decision = createLateAnswer();
    chat.answerWith(decision.model, say('Nice bubbles'));
    const run = chat.generate();
    await advanceTime(1);
    getActiveChatReplies(chat.id).deleteRepliesTo(question.id, []);
    decision.give('{"action":"accept","messages":["Thanks"]}');
    await advanceTime();
    expect(await run).toEqual({ kind: 'replied' });
    expect(chat.getLastRequest()).toContain('Clear sky');
    expect(chat.getLastRequest()).not.toContain('love');
  });

  it('is decided by a role that knows of an earlier recall', async () => {
    const recalled = createMessage(
      'user',
      JSON.stringify({
        type: 'recalled_message',
        recallState: 'unseen',
        originalType: 'text',
        originalPayload: { type: 'text', content: 'I love you' },
      }),
    );
    await advanceTime(1);
    const chat = await openChat([recalled, transfer()]);
    getActiveChatReplies(chat.id).deleteRepliesTo(recalled.id, []);
    chat.answerWith('{"action":"accept","messages":["Thanks"]}');
    await chat.generate();
    expect(chat.getLastRequest()).toContain('撤回了一条消息');
    expect(chat.getLastRequest()).not.toContain('love');
  });

  it('is left to the next session if the session ends during an earlier decision', async () => {
    const { generate, answerWith, askModel, getStored } = await openChat([transfer(), transfer()]);
    const decision = createLateAnswer();
    answerWith(decision.model, '{"action":"accept","messages":["Thanks"]}');
    const run = generate();
    await advanceTime(1);
    abortAllRunningTasksOfSession();
    decision.give('{"action":"accept","messages":["Thanks"]}');
    await advanceTime();
    await run;
    expect(askModel).toHaveBeenCalledTimes(1);
    expect((await getStored()).map(statusOf)).toEqual(['pending', 'pending']);

    // In the next session, the role must decide on both transfers, because the first decision was
    // not stored.
    answerWith('{"action":"accept","messages":["Thanks"]}');
    await generate();
    expect(askModel).toHaveBeenCalledTimes(3);
    expect((await getStored()).map(statusOf).slice(0, 2)).toEqual(['received', 'received']);
  });
});

describe('a message that the user recalls', () => {
  const recall = (message: LocalMessage, recallState: 'seen' | 'unseen') => {
    const recalledAction = buildRecalledMessageAction({ message, recallState })!;
    const recalled = { ...message, content: JSON.stringify(recalledAction), isRecalled: true };
    return { recalledAction, recalled };
  };
  const react = async (
    chat: Awaited<ReturnType<typeof openChat>>,
    recalledAction: MessageRecalledByUser,
    recalled: LocalMessage,
  ) => {
    const allMsgs = chat.screen.messages.map((one) => (one.id === recalled.id ? recalled : one));
    chat.screen.messages = allMsgs;
    await MessageRepository.updateContent(recalled.id, recalled.content);
    const run = handleRecallReaction(chat.getInput(), {
      allMsgs,
      recalledAction,
      recalledMessageId: recalled.id,
    });
    await advanceTime();
    await run;
  };

  it('has its replies deleted if it was unread, and the role reacts to the recall', async () => {
    const question = createUserMessage('I love you');
    const chat = await openChat([question]);
    chat.answerWith(say('Oh', 'Really', 'Me too'), say('What was that?'));
    await advanceTime(1);
    await chat.generate();
    await advanceTime(0);
    expect(chat.screen.texts).toEqual(['I love you', 'Oh']);
    const { recalledAction, recalled } = recall(question, 'unseen');
    await react(chat, recalledAction, recalled);
    expect(chat.screen.texts.slice(1)).toEqual(['What was that?']);
    expect(await chat.getStored()).toHaveLength(2);
    expect(chat.getLastRequest()).not.toMatch(/love|Really/);

    // Request another reply. The user has recalled the message, so the role must react to the
    // recall again, and the new reaction replaces the old one.
    chat.answerWith(say('You took something back?'));
    const again = retryReply(chat.getInput());
    await advanceTime();
    await again;
    expect(chat.screen.texts.slice(1)).toEqual(['You took something back?']);
    expect(chat.getLastRequest()).toContain(buildRecallReactionPrompt(recalledAction));
  });

  it('stops a reply in progress before any of its actions take effect', async () => {
    const question = createUserMessage('You are awful');
    const chat = await openChat([question]);
    const late = createLateAnswer();
    chat.answerWith(late.model, say('Hm?'));
    const run = chat.generate();
    await advanceTime(1);
    const { recalledAction, recalled } = recall(question, 'unseen');
    const reaction = react(chat, recalledAction, recalled);
    await advanceTime(0);
    late.give('[{"type":"ban","offense_level":10}]');
    await Promise.all([run, reaction]);
    expect(findContact(chat.id)?.blocked).toBeUndefined();
    expect(chat.screen).toMatchObject({ status: 'streamed', failure: null });
    expect(chat.screen.texts.slice(1)).toEqual(['Hm?']);
  });

  it('is not part of the prompt for the decision to unblock', async () => {
    const [question, plea] = [createUserMessage('You are a fool'), createUserMessage('Sorry')];
    const { recalled } = recall(question, 'unseen');
    const chat = await openChat([recalled, plea], { blocked: true });
    chat.answerWith('{"action":"keep_blocked"}');
    await chat.generate();
    expect(chat.getLastRequest()).toContain('Sorry');
    expect(chat.getLastRequest()).not.toContain('fool');
  });

  it('keeps its replies if the role had read it', async () => {
    const question = createUserMessage('I love you');
    const chat = await openChat([question]);
    chat.answerWith(say('Oh'), say('Too late'));
    await advanceTime(1);
    await chat.generate();
    await advanceTime();
    const { recalledAction, recalled } = recall(question, 'seen');
    await react(chat, recalledAction, recalled);
    expect(chat.screen.texts.slice(1)).toEqual(['Oh', 'Too late']);
    expect(chat.getLastRequest()).toContain('I love you');
  });
});

test.each(['after it', 'before it'])(
  'a retry replaces a reply that was still being written, and arrives %s',
  async (order) => {
    const question = createUserMessage('Hi');
    const chat = await openChat([question]);
    const [old, fresh] = [createLateAnswer(), createLateAnswer()];
    chat.answerWith(old.model, fresh.model);
    await advanceTime(1);
    const input = chat.getInput();
    const forgetRepliesTo = jest.fn();
    input.callbacks.forgetRepliesTo = forgetRepliesTo;
    const runs = [chat.generate(), retryReply(input)];
    await advanceTime(1);
    const answers = [() => old.give(say('Old', 'Older')), () => fresh.give(say('New'))];
    for (const answer of order === 'after it' ? answers : answers.toReversed()) {
      answer();
      await advanceTime(1);
    }
    await advanceTime();
    await Promise.all(runs);
    expect(chat.screen).toMatchObject({ texts: ['Hi', 'New'], status: 'streamed' });
    expect(await chat.getStored()).toHaveLength(2);
    expect(forgetRepliesTo.mock.calls).toEqual([[question.id]]);
  },
);

test('a retry replaces the last reply, even if the database cannot be read', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  chat.answerWith(say('Old'), say('New'));
  await advanceTime(1);
  await chat.generate();
  await advanceTime();
  const getMessages = jest.spyOn(MessageRepository, 'getMessages');
  getMessages.mockRejectedValue(new Error('disk I/O error'));
  const retry = retryReply(chat.getInput());
  await advanceTime();
  await retry;
  getMessages.mockRestore();
  expect(chat.screen.texts).toEqual(['Hi', 'New']);
});

test('a retry keeps earlier messages of the role, even if the question is not stored', async () => {
  const greeting = createMessage('assistant', '{"type":"text","content":"Welcome"}');
  await advanceTime(1);
  const question = createUserMessage('Hi');
  const chat = await openChat([greeting, question]);
  await MessageRepository.delete(question.id);
  chat.answerWith(say('New'));
  const retry = retryReply(chat.getInput());
  await advanceTime();
  await retry;
  expect(chat.screen.texts).toEqual(['Welcome', 'Hi', 'New']);
});

test('retries use the same idempotency key until the order has ended', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  const keys: (string | undefined)[] = [];
  const answers = [
    ['ordered', undefined],
    ['submitted', undefined],
    [undefined, undefined],
    ['ended', undefined],
    ['ended', say('New')],
    ['ended', say('Newer')],
  ] as const;
  for (const [state, answer] of answers) {
    const askModel: GetAiJsonFunction = async (_messages, _config, _type, options) => {
      keys.push(options?.idempotencyKey);
      if (state) options?.onJob?.(state);
      if (!answer) throw new Error('Network Error');
      return answer;
    };
    await retryReply({ ...chat.getInput(), askModel });
    await advanceTime();
  }
  const [first] = keys;
  expect(keys).toEqual([first, first, first, first, keys[4], keys[5]]);
  expect(new Set(keys).size).toBe(3);
  expect(chat.screen.texts).toEqual(['Hi', 'Newer']);
});

test('a retry that is requested twice is paid once', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  const late = createLateAnswer();
  chat.answerWith(late.model, say('Paid again'));
  const retries = [retryReply(chat.getInput()), retryReply(chat.getInput())];
  await advanceTime(1);
  retries.push(retryReply(chat.getInput()));
  late.give(say('New'));
  await advanceTime();
  await Promise.all(retries);
  expect(chat.askModel).toHaveBeenCalledTimes(1);
  expect(chat.screen.texts).toEqual(['Hi', 'New']);
});

test('a new reply can be retried while its memories are still being stored', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  const memory = { type: 'create_memory', memory_content: 'likes tea', importance_score: 9 };
  const messages = [{ type: 'text', content: 'New' }];
  chat.answerWith(JSON.stringify({ messages, thoughts: [memory] }), say('Newer'));
  api.post.mockImplementation(() => new Promise(() => undefined));
  void retryReply(chat.getInput());
  await advanceTime();
  expect(chat.screen.texts).toEqual(['Hi', 'New']);
  void retryReply(chat.getInput());
  await advanceTime();
  expect(chat.screen.texts).toEqual(['Hi', 'Newer']);
});

test('a retry of another message does not replace an interrupted order', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  const keys: (string | undefined)[] = [];
  const askModel: GetAiJsonFunction = async (_messages, _config, _type, options) => {
    keys.push(options?.idempotencyKey);
    options?.onJob?.('submitted');
    throw new Error('Network Error');
  };
  const retry = () => retryReply({ ...chat.getInput(), askModel });
  await retry();
  const [first] = chat.screen.messages;
  await advanceTime(1);
  chat.screen.setMessages((shown) => [...shown, createUserMessage('Still there?')]);
  await retry();
  // Delete the second message. The third retry is then for the first message again, and must reuse
  // the idempotency key of the first retry.
  chat.screen.setMessages([first!]);
  await retry();
  expect(keys[1]).not.toBe(keys[0]);
  expect(keys[2]).toBe(keys[0]);
});

test('a retry after a restart uses the earlier idempotency key, and its reply stays', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  const keys: (string | undefined)[] = [];
  const retryWith = (answer: Promise<string>) => {
    const askModel: GetAiJsonFunction = (_messages, _config, _type, options) => {
      keys.push(options?.idempotencyKey);
      options?.onJob?.('submitted', 'job');
      return answer;
    };
    return retryReply({ ...chat.getInput(), askModel });
  };
  const readOrders = () => localStorage.getItem('unheard_retries')!;
  let closeApp!: (error: Error) => void;
  const interrupted = retryWith(new Promise((_, reject) => (closeApp = reject)));
  await advanceTime(1);
  expect(readOrders()).toContain(keys[0]);
  const orders = readOrders().replaceAll(keys[0]!, 'earlier');
  closeApp(new Error('Network Error'));
  await interrupted;
  // Simulate two restarts after which the storage still contains the request for the reply. The app
  // then requests the reply again, but the chat must show the reply only once.
  for (const _ of ['after a restart', 'after another']) {
    localStorage.setItem('unheard_retries', orders);
    reloadPersistedAtom('unheard_retries');
    await retryWith(Promise.resolve(say('New')));
    await advanceTime();
    expect(keys.at(-1)).toBe('earlier');
    expect(readOrders()).not.toContain('earlier');
    expect(chat.screen.texts).toEqual(['Hi', 'New']);
    expect(await chat.getStored()).toHaveLength(2);
  }
});

test('a retry after another sign-in uses the earlier idempotency key', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  const keys: (string | undefined)[] = [];
  const askModel: GetAiJsonFunction = (_messages, _config, _type, options) => {
    keys.push(options?.idempotencyKey);
    options?.onJob?.('submitted', 'job');
    return new Promise(() => undefined);
  };
  void retryReply({ ...chat.getInput(), askModel });
  await advanceTime(1);
  const contacts = getContacts();
  abortAllRunningTasksOfSession();
  resetAll();
  setContacts(() => contacts);
  void retryReply({ ...chat.getInput(), askModel });
  await advanceTime(1);
  expect(keys).toEqual([expect.any(String), keys[0]]);
});

test('a reply is stored first, then reported as stored, uploaded and shown', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  chat.answerWith(say('Hey'));
  const steps: string[] = [];
  let stored: Promise<LocalMessage[]> | undefined;
  const input = chat.getInput();
  input.syncMultipleMessages = async () => void steps.push('uploaded');
  await generateReply(input, {
    onStored() {
      steps.push(`given, with ${chat.screen.texts.length} shown`);
      stored = chat.getStored();
    },
  });
  await advanceTime();
  expect(await stored).toHaveLength(2);
  expect(steps).toEqual(['given, with 1 shown', 'uploaded']);
  expect(chat.screen.texts).toEqual(['Hi', 'Hey']);
});

it('keeps a reply if the database fails', async () => {
  const chat = await openChat([createUserMessage('Hi')]);
  chat.answerWith(say('Hey'));
  const writing = jest
    .spyOn(await getDatabase(), 'transaction')
    .mockRejectedValue(new Error('busy'));
  const run = chat.generate();
  await advanceTime();
  await run;
  writing.mockRestore();
  expect(chat.screen.texts).toEqual(['Hi', 'Hey']);
  await storeQueuedChangesInDatabase();
  expect(await chat.getStored()).toHaveLength(2);
});

it.each([
  ['the role is deleted', () => setContacts(() => [])],
  ['the chat is cleared', (chatId: string) => getActiveChatReplies(chatId).stopAll()],
])('drops a reply if %s meanwhile', async (_, interrupt) => {
  const chat = await openChat([createUserMessage('Hi')]);
  const late = createLateAnswer();
  chat.answerWith(late.model);
  const run = chat.generate();
  await advanceTime(1);
  interrupt(chat.id);
  late.give('[{"type":"text","content":"Hey"},{"type":"ban","offense_level":10}]');
  await advanceTime();
  await run;
  expect(chat.screen).toMatchObject({ texts: ['Hi'], status: 'streamed', failure: null });
  expect(await chat.getStored()).toHaveLength(1);
});

it('shows the next part of a story as one message, and drops it if the user has left the story', async () => {
  const chat = await openChat([createUserMessage('I open the door.')], {
    interactionCount: 2,
    voice: { frequency: 'always' },
  });
  setImmersiveRoleplayEnabled(chat.id, true);
  chat.answerWith(' She looks up.\n\n"You came." ', () => {
    setImmersiveRoleplayEnabled(chat.id, false);
    return 'Nobody reads this.';
  });
  await chat.generate();
  expect(chat.screen).toMatchObject({
    texts: ['I open the door.', 'She looks up.\n\n"You came."'],
    status: 'streamed',
  });
  expect(findContact(chat.id)?.interactionCount).toBe(3);
  expect(await chat.generate()).toEqual({ kind: 'storyModeChanged' });
  expect(chat.screen.texts).toHaveLength(2);
});

it('mentions new chat bubbles only once, in reply to a text', async () => {
  const chat = await openChat([createMessage('user', '{"type":"tap"}')]);
  atomStore.set(pendingBubbleChangeAtom, { contactId: chat.id, name: 'Clear sky' });
  chat.answerWith(say('Hey'), () => Promise.reject(new Error('busy')), say('Yes?'));
  const isTold = () => chat.getLastRequest().includes('Clear sky');
  await chat.generate();
  await advanceTime();
  expect(isTold()).toBe(false);
  chat.screen.setMessages((shown) => [...shown, createUserMessage('Look!')]);
  await chat.generate();
  expect(isTold()).toBe(true);
  await chat.generate();
  expect(isTold()).toBe(false);
});

it('mentions moments in prompts until the role has reacted to them', async () => {
  const moment = (id: string, userId: string, likes: string[] = []): MomentItem => ({
    id,
    userId,
    content: `about ${id}`,
    createdAt: Date.now(),
    likes,
    comments: [],
    visibility: 'public',
  });
  const chat = await openChat([createUserMessage('Hi')], { interactionCount: 2 });
  atomStore.set(momentsAtom, [moment('own', chat.id, ['user']), moment('new', 'user')]);
  const think = (reflection: object[] = []) =>
    JSON.stringify({ messages: [{ type: 'text', content: 'Hey' }], thoughts: [], reflection });
  const getTold = async (answer: string) => {
    chat.answerWith(answer, say('.'), say('.'));
    for (let turn = 0; turn < 3; turn++) {
      const run = chat.generate();
      await advanceTime();
      await run;
    }
    const request = chat.askModel.mock.calls.at(-3)![0][0]!.content;
    return /### 待处理事件\n(.*)/.exec(request)?.[1]?.slice(0, 10);
  };
  // This reply fails, because it contains only a "ban", which has no effect at a low offense level.
  // After a failure, the next prompt must mention the same events again.
  chat.answerWith('{"messages":[{"type":"ban","offense_level":1}],"thoughts":[],"reflection":[]}');
  expect(await chat.generate()).toMatchObject({ kind: 'failed' });
  expect(await getTold(think())).toBe('2. 【对方新动态】');
  // In the first prompt, the new post was number 2, because the user's like counted as number 1.
  // After the first reply, the like no longer counts, so the new post is now number 1.
  expect(await getTold(think([{ type: 'ignore' }]))).toBe('1. 【对方新动态】');
  expect(await getTold(think())).toBeUndefined();
});

describe('a red packet', () => {
  /** Makes the server issue red packets. Each response waits for `delay`. */
  const issue = (type: string, delay?: Promise<unknown>) =>
    api.post.mockImplementation(async (path) => {
      if (!path.endsWith('issue')) return {};
      await delay;
      return { id: 'record', type, status: 'issued', redPacketId: 'p' };
    });

  it('is the last message of a reply, and waits for the user', async () => {
    issue('random');
    const chat = await openChat([createUserMessage('Hi')]);
    chat.answerWith(say('Hey'));
    await chat.generate({ redPacketActivityId: 'p' });
    await advanceTime();
    expect(JSON.parse(chat.screen.messages.at(-1)!.content)).toMatchObject({
      type: 'red_packet',
      redPacketType: 'random',
    });
    expect(findContact(chat.id)?.pendingRedPacketMessages).toHaveLength(1);
  });

  const isPacket = ({ content }: LocalMessage) => content.includes('"red_packet"');
  const getWaiting = (id: string) =>
    findContact(id)?.pendingRedPacketMessages?.map((one) => one.id);

  it('stays when its reply is replaced, whether or not it has appeared', async () => {
    issue('random');
    const question = createUserMessage('Hi');
    const chat = await openChat([question]);
    chat.answerWith(say('Old', 'Older'), say('New'), say('Newest'));
    await advanceTime(1);
    await chat.generate({ redPacketActivityId: 'p' });
    await advanceTime(0);
    for (const answer of ['New', 'Newest']) {
      const again = retryReply(chat.getInput());
      await advanceTime();
      await again;
      expect(chat.screen.texts).toEqual(['Hi', undefined, answer]);
      expect((await chat.getStored()).map(isPacket)).toEqual([false, true, false]);
    }
    expect(getWaiting(chat.id)).toEqual([chat.screen.messages[1]!.id]);
  });

  it.each(['shown', 'still to appear', 'still being fetched'])(
    'that is %s stays when the user recalls the question',
    async (moment) => {
      const question = createUserMessage('I love you');
      const chat = await openChat([question]);
      const issued = createLateAnswer();
      api.post.mockImplementation(async (path) => {
        if (!path.endsWith('issue')) return {};
        if (moment === 'still being fetched') await issued.model();
        return { id: 'record', type: 'random', status: 'issued', redPacketId: 'p' };
      });
      chat.answerWith(say('Me too'), say('Hm?'));
      await advanceTime(1);
      const run = chat.generate({ redPacketActivityId: 'p' });
      await advanceTime(moment === 'shown' ? 60_000 : 0);
      const recalledAction = buildRecalledMessageAction({
        message: question,
        recallState: 'unseen',
      })!;
      const recalled = { ...question, content: JSON.stringify(recalledAction) };
      const reaction = handleRecallReaction(chat.getInput(), {
        allMsgs: chat.screen.messages.map((one) => (one.id === question.id ? recalled : one)),
        recalledAction,
        recalledMessageId: question.id,
      });
      issued.give('');
      await advanceTime();
      await Promise.all([run, reaction]);
      expect(chat.screen.messages.filter(isPacket)).toHaveLength(1);
      expect(chat.screen.texts).not.toContain('Me too');
      expect((await chat.getStored()).filter(isPacket)).toHaveLength(1);
      expect(getWaiting(chat.id)).toHaveLength(1);
    },
  );

  it('is sent on its own if a campaign has one for every user', async () => {
    issue('fixed');
    const chat = await openChat([]);
    const nextChat = await openChat([]);
    await handleGenerateFixedRedPacket(chat.getInput(), 'p');
    // Simulate the app closing before it has recorded the first request: the next chat requests the
    // red packet again, and the server issues the same red packet.
    atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });
    await handleGenerateFixedRedPacket(nextChat.getInput(), 'p');
    expect(chat.screen.messages.map(isPacket)).toEqual([true]);
    expect((await chat.getStored()).map(isPacket)).toEqual([true]);
    expect(nextChat.screen.messages).toEqual([]);
    expect(atomStore.get(fixedRedPacketTriggerAtom)).toMatchObject({
      triggedRedPacketActivityId: 'p',
      turns: 0,
    });
  });

  it.each([
    ['appears only in the first chat', () => undefined, [1, 0], 'p'],
    [
      'is left for the next chat if the first one is deleted',
      abortAllRunningTasksOfChat,
      [0, 0],
      undefined,
    ],
  ])(
    'that two chats request at the same time %s',
    async (_, interrupt, shownCounts, completedCampaignId) => {
      atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });
      const response = createLateAnswer();
      issue('fixed', response.model());
      const chats = [await openChat([]), await openChat([])];
      const requests = chats.map((chat) => handleGenerateFixedRedPacket(chat.getInput(), 'p'));
      interrupt(chats[0]!.id);
      response.give('');
      await Promise.all(requests);
      expect(chats.map(({ screen }) => screen.messages.length)).toEqual(shownCounts);
      const { triggedRedPacketActivityId } = atomStore.get(fixedRedPacketTriggerAtom);
      expect(triggedRedPacketActivityId).toBe(completedCampaignId);
    },
  );
});
