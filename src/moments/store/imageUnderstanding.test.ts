import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { abortAllRunningTasksOfSession } from '@/core/events/signals';
import { atomStore, momentsAtom } from '@/core/state';
import { buildQiniuUrl } from '@/core/uploads';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { mockApi } from '@/session/testing';
import { processImageUnderstanding, resumePendingImageUnderstanding } from '.';

jest.mock('expo-router', () => ({ router: {} }));
jest.spyOn(logger, 'error').mockImplementation();
const track = jest.spyOn(sensorTrack, 'click').mockImplementation();

const SUBMIT_REQUEST = 'POST /v1/ai/image/understand/async';
const DETAILS_REQUEST = 'GET /v1/ai/image/understand/details';

const IMAGE_FILE = { key: 'k.jpg' };

const server = {
  [SUBMIT_REQUEST]: { body: { id: 'job' } },
  [DETAILS_REQUEST]: { body: { status: 'completed', completion: 'a snowy street' } },
};

const post = (changes: Partial<MomentItem> = {}) =>
  atomStore.set(momentsAtom, [
    { id: 'other' } as MomentItem,
    {
      id: 'm',
      image: buildQiniuUrl('k.jpg'),
      imageUnderstandStatus: Status.PENDING,
      ...changes,
    } as MomentItem,
  ]);
const getPosted = () => atomStore.get(momentsAtom).find(({ id }) => id === 'm');

beforeEach(() => {
  jest.clearAllMocks();
  post();
});

test('stores the description of a posted image', async () => {
  let sent: unknown;
  mockApi({
    ...server,
    [SUBMIT_REQUEST]: (body) => {
      sent = body;
      return server[SUBMIT_REQUEST];
    },
  });
  await expect(processImageUnderstanding('m', IMAGE_FILE)).resolves.toBe('a snowy street');
  expect(getPosted()).toMatchObject({
    imageUnderstandStatus: Status.SUCCESS,
    imageUnderstandResult: 'a snowy street',
  });
  expect(atomStore.get(momentsAtom)[0]).toEqual({ id: 'other' });
  expect(JSON.parse(String(sent))).toMatchObject({ image: IMAGE_FILE });
});

test.each([
  ['the server starts no job', { [SUBMIT_REQUEST]: { body: {} } }, Status.FAILED],
  [
    'the moderation refuses the image',
    { [SUBMIT_REQUEST]: { status: 400, body: { code: 1205 } } },
    Status.REJECTED,
  ],
  ['the job fails', { [DETAILS_REQUEST]: { body: { status: 'failed' } } }, Status.REJECTED],
  [
    'the job refuses the image',
    { [DETAILS_REQUEST]: { body: { status: 'rejected' } } },
    Status.REJECTED,
  ],
])('stores the reason in the moment if %s', async (_, responses, status) => {
  mockApi({ ...server, ...responses });
  await expect(processImageUnderstanding('m', IMAGE_FILE)).rejects.toBeDefined();
  expect(getPosted()!.imageUnderstandStatus).toBe(status);
  expect(track).toHaveBeenCalledTimes(1);
});

test('the image stays pending after a sign-out', async () => {
  mockApi({
    ...server,
    [SUBMIT_REQUEST]: () => {
      abortAllRunningTasksOfSession();
      return { body: { id: 'job' } };
    },
  });
  await expect(processImageUnderstanding('m', IMAGE_FILE)).rejects.toThrow();
  expect(getPosted()!.imageUnderstandStatus).toBe(Status.PENDING);
  expect(track).not.toHaveBeenCalled();
});

test('if the connection is lost during the job, gets the description later', async () => {
  jest.useFakeTimers();
  mockApi({ ...server, [DETAILS_REQUEST]: { status: 0 } });
  const description = expect(processImageUnderstanding('m', IMAGE_FILE)).rejects.toBeDefined();
  await jest.advanceTimersByTimeAsync(60_000);
  await description;
  jest.useRealTimers();
  expect(getPosted()!.imageUnderstandStatus).toBe(Status.PENDING);
  expect(track).not.toHaveBeenCalled();

  const calls = mockApi(server);
  await resumePendingImageUnderstanding();
  expect(getPosted()!.imageUnderstandStatus).toBe(Status.SUCCESS);
  expect(calls).toHaveLength(1);
});

describe('after a restart', () => {
  test('checks a job once, even if the feed is opened twice', async () => {
    post({ imageUnderstandId: 'job' });
    const calls = mockApi(server);
    await Promise.all([resumePendingImageUnderstanding(), resumePendingImageUnderstanding()]);
    expect(calls).toHaveLength(1);
    expect(getPosted()).toMatchObject({ imageUnderstandStatus: Status.SUCCESS });
    expect(getPosted()!.imageUnderstandId).toBeUndefined();
  });

  test('repeats a request without a response, but the user does not pay twice', async () => {
    const sentKeys: unknown[] = [];
    const submit = (body: unknown) => {
      sentKeys.push((JSON.parse(String(body)) as { idempotencyKey?: string }).idempotencyKey);
      return server[SUBMIT_REQUEST];
    };
    mockApi({ ...server, [SUBMIT_REQUEST]: submit });
    await processImageUnderstanding('m', IMAGE_FILE);
    post();
    await resumePendingImageUnderstanding();
    expect(getPosted()!.imageUnderstandStatus).toBe(Status.SUCCESS);
    expect(sentKeys).toEqual(['m', 'm']);
  });

  test('marks an image that was never uploaded as failed', async () => {
    post({ image: 'kept.jpg' });
    mockApi(server);
    await resumePendingImageUnderstanding();
    expect(getPosted()!.imageUnderstandStatus).toBe(Status.FAILED);
    expect(track).not.toHaveBeenCalled();
  });

  test('ignores an image that is being processed', async () => {
    mockApi(server);
    const upload = processImageUnderstanding('m', IMAGE_FILE);
    await resumePendingImageUnderstanding();
    await upload;
    expect(getPosted()!.imageUnderstandStatus).toBe(Status.SUCCESS);
  });
});
