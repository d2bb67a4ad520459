/*
 * Runs the pending-reply modules against simulated restarts, sign-outs, disk failures and damaged
 * data, to check that no paid reply is lost or requested twice. A simulated restart loads fresh
 * module copies whose memory is empty, so whatever they still know must come from storage. Tests
 * record a reply, often open an attempt for it, wait for the background writes, then load the next
 * copy and compare its due replies. The mock flags and the set of received answers live outside
 * the module copies and carry over between tests, so a test that sets a disk flag must reset it.
 */
import type { LocalMessage } from '@/model';
import * as durableStorage from '@/platform/durable-storage';
import { storageAccess } from '@/platform/storage';
import { abortAllRunningTasksOfSession, getSessionSignal } from '@/core/events';
import type { ReplyRetryDecision } from './decideReplyRetry';
import * as pendingReplies from './pendingReplies';
import * as replyAttempts from './replyAttempts';

jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/diagnostics', () => ({ reportError: jest.fn(), logger: {} }));
// Without the lock, `loadPendingReplies` returns before it checks which replies have arrived.
jest.mock('@/store', () => ({ hasChatDatabaseLock: () => true }));

/**
 * Holds whatever `loadPendingReplies` looks up: the job id of a reply, or its message id if it has
 * no job. Jest lets a mock factory use this outer variable because its name starts with "mock".
 */
const mockAnswers = new Set<string>();
jest.mock('@/ai', () => ({
  ...jest.requireActual('@/ai/pipeline/interruptedUploads'),
  hasThisDeviceReceivedReply: async (source: string) => mockAnswers.has(source),
}));

const mockDisk = { isFull: false, isStuck: false, isUnreadable: false, writeCount: 0 };
jest.mock('@/platform/durable-storage', () => {
  const actual = jest.requireActual<typeof durableStorage>('@/platform/durable-storage');
  const set: typeof actual.durableStore.set = async (key, value) => {
    // Counts attempts, including those that fail or hang below.
    mockDisk.writeCount += 1;
    if (mockDisk.isFull) throw new Error('QuotaExceededError');
    // This promise never resolves, so the write neither succeeds nor fails, even after the flag is
    // reset.
    if (mockDisk.isStuck) await new Promise(() => undefined);
    await actual.durableStore.set(key, value);
  };
  const get: typeof actual.durableStore.get = async (key) => {
    if (mockDisk.isUnreadable) throw new Error('UnknownError');
    return actual.durableStore.get(key);
  };
  return { ...actual, durableStore: { ...actual.durableStore, get, set } };
});

/**
 * Recording and removing replies return nothing to await, so the tests give the background writes
 * a fixed time to finish.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 30));

type ReplyModules = typeof pendingReplies & typeof replyAttempts;

/** Loads new copies of the modules, to simulate a restart of the app. */
function restart(): ReplyModules {
  let module!: ReplyModules;
  // Remove the global variables of React Native and Jotai, because these packages report an error
  // if they are loaded a second time.
  Object.assign(globalThis, {
    __fbBatchedBridgeConfig: undefined,
    __JOTAI_DEFAULT_STORE__: undefined,
  });
  // Both modules must be loaded in the same callback. They then share one list of pending replies
  // and one set of reply states; separate calls would give each module its own.
  jest.isolateModules(() => {
    module = {
      ...jest.requireActual<typeof pendingReplies>('./pendingReplies'),
      ...jest.requireActual<typeof replyAttempts>('./replyAttempts'),
    };
  });
  return module;
}

/**
 * Begins an attempt to get a pending reply, which the server accepts as `jobId`. Returns a function
 * that ends the attempt.
 */
function attempt(
  { attemptReply }: typeof replyAttempts,
  reply: pendingReplies.PendingReply,
  jobId?: string,
): (decision: ReplyRetryDecision) => Promise<unknown> {
  // Assigned when `attemptReply` runs the callback, so the returned function can only be used
  // after that.
  let end!: (result: { decision: ReplyRetryDecision }) => void;
  const ended = attemptReply({ chatId: 'chat', session: getSessionSignal() }, reply, (order) => {
    if (jobId) order.onJob('submitted', jobId);
    return new Promise<{ decision: ReplyRetryDecision }>((resolve) => (end = resolve));
  });
  return (decision) => {
    end({ decision });
    // Lets a test wait until `attemptReply` has processed the decision, not just until the request
    // has ended.
    return ended;
  };
}

it('keeps a pending reply if the page reloads at the same moment, without duplicates', async () => {
  const messages: LocalMessage[] = [{ id: 'm', role: 'user', content: 'hi', createdAt: 1 }];
  const first = restart();
  first.recordPendingReply('chat', messages);
  const [known] = first.getDueReplies('chat', messages);
  attempt(first, known!);
  first.recordPendingReply('chat', messages);
  expect(first.getDueReplies('chat', messages)).toEqual([]);
  // The second copy shows that the first one did not store a duplicate or a new id. Each records
  // before loading, so the new reply is first added to an empty list and must give way once the
  // stored one appears.
  for (const next of [restart(), restart()]) {
    // After a restart, the app may send the text to moderation again. When the text is approved,
    // the app records the same pending reply a second time.
    next.recordPendingReply('chat', messages);
    await next.loadPendingReplies('chat');
    // The pending reply has the same id as before the restart. With a new id, the server would
    // charge the user again.
    expect(next.getDueReplies('chat', messages)).toEqual([known]);
    await settle();
  }
  const last = restart();
  await last.loadPendingReplies('chat');
  last.removePendingReply('chat', known!.id);
  await settle();
  const after = restart();
  await after.loadPendingReplies('chat');
  expect(after.getDueReplies('chat', messages)).toEqual([]);
});

it('keeps the pending reply to the newest text if moderation approves an older text later', () => {
  const texts = [1, 2, 3].map((createdAt): LocalMessage => ({
    id: `${createdAt}`,
    role: 'user',
    content: 'hi',
    createdAt,
  }));
  const module = restart();
  // Text 3 removes the reply to text 1, because 1 is not later than 3. Text 2 then keeps the reply
  // to text 3, because 3 is later than 2, and is appended, which gives 3, 2.
  for (const number of [1, 3, 2]) module.recordPendingReply('chat', [texts[number - 1]!]);
  const due = module.getDueReplies('chat', texts);
  expect(due.map(({ messageId }) => messageId)).toEqual(['3', '2']);
});

it('does not request a reply that was cancelled before the stored replies were loaded', async () => {
  const messages: LocalMessage[] = [{ id: 'recalled', role: 'user', content: 'hi', createdAt: 1 }];
  restart().recordPendingReply('chat', messages);
  await settle();
  const next = restart();
  // The stored reply is not in memory yet, so the cancellation has to be applied again to the
  // loaded records.
  next.cancelPendingRepliesTo('chat', 'recalled');
  await next.loadPendingReplies('chat');
  expect(next.getDueReplies('chat', messages)).toEqual([]);
  await settle();
});

it('settles a reply that arrived just before the app was closed', async () => {
  const ask = (id: string): LocalMessage => ({ id, role: 'user', content: 'hi', createdAt: 1 });
  const messages = [ask('answered'), ask('open'), ask('paid')];
  const first = restart();
  for (const [i, message] of messages.entries()) {
    first.recordPendingReply('chat', [message]);
    // The attempt must begin before the next message is recorded. All messages have the same time,
    // so a reply that is neither being fetched nor has a job would be removed by the next one.
    attempt(first, first.getDueReplies('chat', [message])[0]!, `job ${i}`);
  }
  await settle();
  // "job 0" settles the first reply. "paid" is the id of the third message, but that reply has
  // "job 2", so the message id is not looked up and the reply stays due.
  mockAnswers.add('job 0').add('paid');

  for (const start of [restart(), restart()]) {
    await start.loadPendingReplies('chat');
    const due = start.chooseRepliesToRequest('chat', messages);
    expect(due.map(({ jobId }) => jobId)).toEqual(['job 1', 'job 2']);
    await settle();
  }
});

it('settles a reply that arrived just before the user signed out', async () => {
  const messages: LocalMessage[] = [{ id: 'last', role: 'user', content: 'hi', createdAt: 1 }];
  pendingReplies.recordPendingReply('chat', messages);
  const [due] = replyAttempts.getDueReplies('chat', messages);
  const endAttempt = attempt(replyAttempts, due!, 'last job');
  mockAnswers.add('last job');
  abortAllRunningTasksOfSession();
  // Loading only checks replies whose state is "due", so the attempt has to end first. The
  // sign-out also matters: replies that became pending in the current session are skipped.
  await endAttempt('retryByApp');
  await pendingReplies.loadPendingReplies('chat');
  expect(replyAttempts.getDueReplies('chat', messages)).toEqual([]);
});

it('expects no reply to an image whose recognition failed, unless the reply is being written', async () => {
  const show = (id: string, status: string): LocalMessage => ({
    ...{ id, role: 'user', createdAt: 1 },
    content: JSON.stringify({ type: 'user_image', imageUri: 'a', status }),
  });
  const module = restart();
  // If the app reloads before an image is described, the image is marked as failed. The app must
  // then not request a reply to the image.
  module.recordPendingReply('chat', [show('picture', 'completed')]);
  expect(module.chooseRepliesToRequest('chat', [show('picture', 'failed')])).toEqual([]);
  // The reply is offered again once the status is "completed", so a failed image only hides the
  // record and does not delete it.
  const [due] = module.chooseRepliesToRequest('chat', [show('picture', 'completed')]);
  await attempt(module, due!, 'job')('retryByApp');
  expect(module.chooseRepliesToRequest('chat', [show('picture', 'failed')])).toMatchObject([
    { id: due!.id, jobId: 'job' },
  ]);
});

it('keeps pending replies if the disk is full, and removes them when they have arrived', async () => {
  const messages: LocalMessage[] = [{ id: 'full', role: 'user', content: 'hi', createdAt: 1 }];
  mockDisk.isFull = true;
  const first = restart();
  first.recordPendingReply('chat', messages);
  const [due] = first.getDueReplies('chat', messages);
  attempt(first, due!, 'job');
  await settle();

  const second = restart();
  await second.loadPendingReplies('chat');
  expect(second.getDueReplies('chat', messages)).toMatchObject([{ id: due!.id, jobId: 'job' }]);
  // The disk is still full here, so the removal must also take effect without a successful disk
  // write. Otherwise the third start would bring the reply back.
  second.removePendingReply('chat', due!.id);
  await settle();
  mockDisk.isFull = false;

  const third = restart();
  await third.loadPendingReplies('chat');
  expect(third.getDueReplies('chat', messages)).toEqual([]);
});

it('keeps the job of a paid reply if the page reloads before the disk has it', async () => {
  const messages: LocalMessage[] = [{ id: 'slow', role: 'user', content: 'hi', createdAt: 1 }];
  // Unlike a full disk, a stuck one reports no error, so the backup cannot depend on a failed
  // write.
  mockDisk.isStuck = true;
  const first = restart();
  first.recordPendingReply('chat', messages);
  const [due] = first.getDueReplies('chat', messages);
  attempt(first, due!, 'job');
  await settle();
  mockDisk.isStuck = false;

  const second = restart();
  await second.loadPendingReplies('chat');
  expect(second.getDueReplies('chat', messages)).toMatchObject([{ id: due!.id, jobId: 'job' }]);
  second.removePendingReply('chat', due!.id);
  await settle();
});

it('writes nothing after another tab has taken over the chats', async () => {
  // Uses the modules imported at the top, because a restarted copy would have its own
  // `storageAccess`, which the change below would not reach.
  pendingReplies.recordPendingReply('chat', [
    { id: 'm', role: 'user', content: 'hi', createdAt: 1 },
  ]);
  await settle();
  const { writeCount } = mockDisk;
  storageAccess.canWrite = false;
  pendingReplies.cancelPendingRepliesTo('chat', 'm');
  await settle();
  storageAccess.canWrite = true;
  // Proves that recording did write, so that the unchanged count below means something.
  expect(writeCount).toBeGreaterThan(0);
  expect(mockDisk.writeCount).toBe(writeCount);
});

it('still records new replies if the stored ones are damaged', async () => {
  // Valid JSON of the wrong shape: the chat holds an object instead of a list, which is read as no
  // replies.
  await durableStorage.durableStore.set('due_replies', '{"chat":{}}');
  const module = restart();
  await module.loadPendingReplies('chat');
  const messages: LocalMessage[] = [{ id: 'm', role: 'user', content: 'hi', createdAt: 1 }];
  module.recordPendingReply('chat', messages);
  expect(module.getDueReplies('chat', messages)).toHaveLength(1);
  await settle();
});

it('keeps all other replies if some stored records are damaged', async () => {
  const messages: LocalMessage[] = [{ id: 'm', role: 'user', content: 'hi', createdAt: 1 }];
  const reply = { id: 'paid', messageId: 'm', jobId: 'job' };
  // The chat "damaged" yields an empty list, and `null` is dropped from the other list because it
  // has no ids. Only `reply` remains.
  const stored = JSON.stringify({ damaged: {}, chat: [null, reply] });
  await durableStorage.durableStore.set('due_replies', stored);
  const module = restart();
  await module.loadPendingReplies('chat');
  expect(module.getDueReplies('chat', messages)).toEqual([reply]);
});

it('keeps the pending replies on the disk if they could not be read at the start', async () => {
  const ask = (id: string): LocalMessage => ({ id, role: 'user', content: 'hi', createdAt: 1 });
  restart().recordPendingReply('chat', [ask('earlier')]);
  await settle();

  mockDisk.isUnreadable = true;
  // Uses another chat, because a newly recorded reply can replace older ones in its own chat,
  // which would hide whether the disk was overwritten.
  restart().recordPendingReply('other chat', [ask('later')]);
  await settle();
  mockDisk.isUnreadable = false;

  const last = restart();
  await last.loadPendingReplies('chat');
  expect(last.getDueReplies('chat', [ask('earlier')])).toHaveLength(1);
  // Loading one chat reads the records of all chats, so this one needs no call of its own.
  expect(last.getDueReplies('other chat', [ask('later')])).toHaveLength(1);
});
