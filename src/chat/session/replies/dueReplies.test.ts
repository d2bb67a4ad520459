import type { LocalMessage } from '@/model';
import type * as durableStorage from '@/platform/durable-storage';
import type * as dueReplies from './dueReplies';

jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/diagnostics', () => ({ reportError: jest.fn(), logger: {} }));

const mockAnswers = new Set<string>();
jest.mock('@/ai', () => ({
  ...jest.requireActual('@/ai/pipeline/interruptedUploads'),
  isAnswerKnown: async (source: string) => mockAnswers.has(source),
}));

const mockDisk = { isFull: false };
jest.mock('@/platform/durable-storage', () => {
  const actual = jest.requireActual<typeof durableStorage>('@/platform/durable-storage');
  const set: typeof actual.durableStore.set = async (key, value) => {
    if (mockDisk.isFull) throw new Error('QuotaExceededError');
    await actual.durableStore.set(key, value);
  };
  return { ...actual, durableStore: { ...actual.durableStore, set } };
});

const settle = () => new Promise((resolve) => setTimeout(resolve, 30));

/** What the next start of the app finds. */
function restart(): typeof dueReplies {
  let module!: typeof dueReplies;
  // Some packages keep watch over being there once.
  Object.assign(globalThis, {
    __fbBatchedBridgeConfig: undefined,
    __JOTAI_DEFAULT_STORE__: undefined,
  });
  jest.isolateModules(() => {
    module = jest.requireActual<typeof dueReplies>('./dueReplies');
  });
  return module;
}

it('knows of a reply after a reload in the same moment, and knows of it once', async () => {
  const messages: LocalMessage[] = [{ id: 'm', role: 'user', content: 'hi', createdAt: 1 }];
  const first = restart();
  first.oweReply('chat', messages);
  const [known] = first.claimDueReplies('chat', messages);
  first.oweReply('chat', messages);
  expect(first.claimDueReplies('chat', messages)).toEqual([]);
  for (const { oweReply, readDueReplies, claimDueReplies: takeDueReplies } of [
    restart(),
    restart(),
  ]) {
    // The reload may have cut off the text's check, which is then made again.
    oweReply('chat', messages);
    await readDueReplies();
    // The server knows by the id that it was asked for the answer before.
    expect(takeDueReplies('chat', messages)).toEqual([known]);
    await settle();
  }
  const last = restart();
  await last.readDueReplies();
  last.settleReply('chat', last.claimDueReplies('chat', messages)[0]!.id);
  await settle();
  const after = restart();
  await after.readDueReplies();
  expect(after.claimDueReplies('chat', messages)).toEqual([]);
});

it('settles an answer that arrived just before the app was closed', async () => {
  const ask = (id: string): LocalMessage => ({ id, role: 'user', content: 'hi', createdAt: 1 });
  const messages = [ask('answered'), ask('open'), ask('paid')];
  const first = restart();
  for (const [i, message] of messages.entries()) {
    first.oweReply('chat', [message]);
    const [due] = await first.claimUnansweredReplies('chat', [message]);
    first.recordReplyJob('chat', due!.id, `job ${i}`);
  }
  await settle();
  mockAnswers.add('job 0').add('paid');

  for (const start of [restart(), restart()]) {
    await start.readDueReplies();
    const due = await start.claimUnansweredReplies('chat', messages);
    expect(due.map(({ jobId }) => jobId)).toEqual(['job 1', 'job 2']);
    await settle();
  }
});

it('leaves a picture alone that nobody understands, unless its answer is being written', async () => {
  const show = (id: string, status: string): LocalMessage => ({
    ...{ id, role: 'user', createdAt: 1 },
    content: JSON.stringify({ type: 'user_image', imageUri: 'a', status }),
  });
  const {
    oweReply,
    claimUnansweredReplies: takeUnansweredReplies,
    recordReplyJob: noteReplyJob,
    releaseReply,
  } = restart();
  // The reload comes before the store knows what the picture shows.
  oweReply('chat', [show('picture', 'completed')]);
  expect(await takeUnansweredReplies('chat', [show('picture', 'failed')])).toEqual([]);
  const [due] = await takeUnansweredReplies('chat', [show('picture', 'completed')]);
  noteReplyJob('chat', due!.id, 'job');
  releaseReply('chat', due!.id, 'retryByApp');
  expect(await takeUnansweredReplies('chat', [show('picture', 'failed')])).toMatchObject([
    { id: due!.id, jobId: 'job' },
  ]);
});

it('knows after a restart what a full disk did not take, and of no answer that has come', async () => {
  const messages: LocalMessage[] = [{ id: 'full', role: 'user', content: 'hi', createdAt: 1 }];
  mockDisk.isFull = true;
  const first = restart();
  first.oweReply('chat', messages);
  const [due] = await first.claimUnansweredReplies('chat', messages);
  first.recordReplyJob('chat', due!.id, 'job');
  await settle();

  const second = restart();
  await second.readDueReplies();
  expect(second.claimDueReplies('chat', messages)).toMatchObject([{ id: due!.id, jobId: 'job' }]);
  second.settleReply('chat', due!.id);
  await settle();
  mockDisk.isFull = false;

  const third = restart();
  await third.readDueReplies();
  expect(third.claimDueReplies('chat', messages)).toEqual([]);
});
