import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { invalidateSessionGeneration } from '@/core/events/sessionGeneration';
import { momentsAtom, store } from '@/core/state';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { serveApi } from '@/session/testing';
import { processImageUnderstanding, resumePendingImageUnderstanding } from '.';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    cacheDirectory: 'file:///cache/',
    isPackagedAsset: () => false,
    toLoadableUri: (uri: string) => uri,
    toFormFile: jest.fn(async () => new Blob(['picture'])),
    download: jest.fn(async () => ({ status: 200 })),
    delete: jest.fn(async () => undefined),
  },
}));
jest.spyOn(logger, 'error').mockImplementation();
const track = jest.spyOn(sensorTrack, 'click').mockImplementation();

const UPLOAD = 'POST /storage/upload';
const SUBMIT = 'POST /v1/ai/image/understand/async';
const DETAILS = 'GET /v1/ai/image/understand/details';

const server = {
  [UPLOAD]: { body: { success: true, file: { key: 'k.jpg' } } },
  [SUBMIT]: { body: { id: 'job' } },
  [DETAILS]: { body: { status: 'completed', completion: 'a snowy street' } },
};

const post = (changes: Partial<MomentItem> = {}) =>
  store.set(momentsAtom, [
    { id: 'other' } as MomentItem,
    { id: 'm', image: 'a.jpg', imageUnderstandStatus: Status.PENDING, ...changes } as MomentItem,
  ]);
const getPosted = () => store.get(momentsAtom).find(({ id }) => id === 'm');

beforeEach(() => {
  jest.clearAllMocks();
  post();
});

test('a posted picture moves to the web and is described', async () => {
  serveApi(server);
  await expect(processImageUnderstanding('m', 'a.jpg')).resolves.toBe('a snowy street');
  expect(getPosted()).toMatchObject({
    image: expect.stringMatching(/^https?:.*k\.jpg$/),
    imageUnderstandStatus: Status.SUCCESS,
    imageUnderstandResult: 'a snowy street',
  });
  expect(store.get(momentsAtom)[0]).toEqual({ id: 'other' });
  expect(files.toFormFile).toHaveBeenCalledWith(
    'file:///documents/a.jpg',
    expect.anything(),
    expect.anything(),
  );
  expect(files.delete).toHaveBeenCalledWith('file:///documents/a.jpg');
});

test('a picture that is in the web already is fetched for the upload', async () => {
  serveApi(server);
  await processImageUnderstanding('m', 'https://pictures.test/a.jpg');
  const [[from, copy]] = jest.mocked(files.download).mock.calls as [[string, string]];
  expect(from).toBe('https://pictures.test/a.jpg');
  expect(jest.mocked(files.toFormFile).mock.calls[0]![0]).toBe(copy);
});

test.each([
  ['the storage refuses it', { [UPLOAD]: { body: { success: false } } }, Status.FAILED],
  ['no job comes of it', { [SUBMIT]: { body: {} } }, Status.FAILED],
  ['moderation refuses it', { [SUBMIT]: { status: 400, body: { code: 1205 } } }, Status.REJECTED],
  ['the job fails', { [DETAILS]: { body: { status: 'failed' } } }, Status.REJECTED],
  ['the job refuses it', { [DETAILS]: { body: { status: 'rejected' } } }, Status.REJECTED],
])('of a picture the moment says how it failed when %s', async (_, answers, status) => {
  serveApi({ ...server, ...answers });
  await expect(processImageUnderstanding('m', 'a.jpg')).rejects.toBeDefined();
  expect(getPosted()!.imageUnderstandStatus).toBe(status);
  expect(track).toHaveBeenCalledTimes(1);
});

test('a sign-out is no failure of the picture', async () => {
  serveApi({
    ...server,
    [SUBMIT]: () => {
      invalidateSessionGeneration();
      return { body: { id: 'job' } };
    },
  });
  await expect(processImageUnderstanding('m', 'a.jpg')).rejects.toThrow();
  expect(getPosted()!.imageUnderstandStatus).toBe(Status.PENDING);
  expect(track).not.toHaveBeenCalled();
});

describe('after a restart', () => {
  test('a job is asked for once, however often the feed is looked at', async () => {
    post({ imageUnderstandId: 'job' });
    const calls = serveApi(server);
    await Promise.all([resumePendingImageUnderstanding(), resumePendingImageUnderstanding()]);
    expect(calls).toHaveLength(1);
    expect(getPosted()).toMatchObject({ imageUnderstandStatus: Status.SUCCESS });
    expect(getPosted()!.imageUnderstandId).toBeUndefined();
  });

  test('a picture that never left can be posted again', async () => {
    serveApi(server);
    await resumePendingImageUnderstanding();
    expect(getPosted()!.imageUnderstandStatus).toBe(Status.FAILED);
    expect(track).not.toHaveBeenCalled();
  });

  test('one that is on its way now is left alone', async () => {
    serveApi(server);
    const upload = processImageUnderstanding('m', 'a.jpg');
    await resumePendingImageUnderstanding();
    await upload;
    expect(getPosted()!.imageUnderstandStatus).toBe(Status.SUCCESS);
  });
});
