import type { LocalMessage } from '@/model';
import * as durableStorage from '@/platform/durable-storage';
import { abortSession } from '@/core/events';
import type * as dueReplies from './dueReplies';
import { claimUnansweredReplies, oweReply, recordReplyJob, releaseReply } from './dueReplies';

jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/diagnostics', () => ({ reportError: jest.fn(), logger: {} }));

const mockAnswers = new Set<string>();
jest.mock('@/ai', () => ({
  ...jest.requireActual('@/ai/pipeline/interruptedUploads'),
  isReplyReceived: async (source: string) => mockAnswers.has(source),
}));

const mockDisk = { isFull: false, isUnreadable: false };
jest.mock('@/platform/durable-storage', () => {
  const actual = jest.requireActual<typeof durableStorage>('@/platform/durable-storage');
  const set: typeof actual.durableStore.set = async (key, value) => {
    if (mockDisk.isFull) throw new Error('QuotaExceededError');
    await actual.durableStore.set(key, value);
  };
  const get: typeof actual.durableStore.get = async (key) => {
    if (mockDisk.isUnreadable) throw new Error('UnknownError');
    return actual.durableStore.get(key);
  };
  return { ...actual, durableStore: { ...actual.durableStore, get, set } };
});

const settle = () => new Promise((resolve) => setTimeout(resolve, 30));

/** Loads a new copy of the module, to simulate a restart of the app. */
function restart(): typeof dueReplies {
  let module!: typeof dueReplies;
  // Reset these global variables, or the packages that set them throw an error when they are loaded
  // a second time.
  Object.assign(globalThis, {
    __fbBatchedBridgeConfig: undefined,
    __JOTAI_DEFAULT_STORE__: undefined,
  });
  jest.isolateModules(() => {
    module = jest.requireActual<typeof dueReplies>('./dueReplies');
  });
  return module;
}

it('keeps an owed reply if the page reloads at the same moment, without duplicates', async () => {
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
    // Simulates a reload during the moderation of a text. The text is then moderated a second time,
    // which calls `oweReply` again.
    oweReply('chat', messages);
    await readDueReplies();
    // The id is the same as before, so the server does not charge again.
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

it('settles a reply that arrived just before the app was closed', async () => {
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

it('settles a reply that arrived just before the user signed out', async () => {
  const messages: LocalMessage[] = [{ id: 'last', role: 'user', content: 'hi', createdAt: 1 }];
  oweReply('chat', messages);
  const [due] = await claimUnansweredReplies('chat', messages);
  recordReplyJob('chat', due!.id, 'last job');
  mockAnswers.add('last job');
  abortSession();
  releaseReply('chat', due!.id, 'retryByApp');
  expect(await claimUnansweredReplies('chat', messages)).toEqual([]);
});

it('owes no reply to an image whose recognition failed, unless the reply is being written', async () => {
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
  // The app reloads after the owed reply was recorded, but before the description of the image was
  // stored. The image is then marked as failed.
  oweReply('chat', [show('picture', 'completed')]);
  expect(await takeUnansweredReplies('chat', [show('picture', 'failed')])).toEqual([]);
  const [due] = await takeUnansweredReplies('chat', [show('picture', 'completed')]);
  noteReplyJob('chat', due!.id, 'job');
  releaseReply('chat', due!.id, 'retryByApp');
  expect(await takeUnansweredReplies('chat', [show('picture', 'failed')])).toMatchObject([
    { id: due!.id, jobId: 'job' },
  ]);
});

it('keeps owed replies if the disk is full, and removes them when they have arrived', async () => {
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

it('still records new replies if the stored ones are damaged', async () => {
  await durableStorage.durableStore.set('due_replies', '{"chat":{}}');
  const module = restart();
  await module.readDueReplies();
  const messages: LocalMessage[] = [{ id: 'm', role: 'user', content: 'hi', createdAt: 1 }];
  module.oweReply('chat', messages);
  expect(module.claimDueReplies('chat', messages)).toHaveLength(1);
  await settle();
});

it('keeps the owed replies on the disk if they could not be read at the start', async () => {
  const ask = (id: string): LocalMessage => ({ id, role: 'user', content: 'hi', createdAt: 1 });
  restart().oweReply('chat', [ask('earlier')]);
  await settle();

  mockDisk.isUnreadable = true;
  restart().oweReply('other chat', [ask('later')]);
  await settle();
  mockDisk.isUnreadable = false;

  const last = restart();
  await last.readDueReplies();
  expect(last.claimDueReplies('chat', [ask('earlier')])).toHaveLength(1);
  expect(last.claimDueReplies('other chat', [ask('later')])).toHaveLength(1);
});
