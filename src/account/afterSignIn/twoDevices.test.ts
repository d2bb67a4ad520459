import { logger } from '@/core/diagnostics';
import { atomStore, momentsAtom, readStoredJson, RESET, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { logoutSession } from '@/session';
import { createTokenPair, mockApi } from '@/session/testing';
import { verifyEmailCode } from '../auth/authApi';
import { signIn } from '../auth/signIn';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
const mockFile = { text: '', isDownloaded: Promise.resolve() };
const mockCloud: { url: string; createdAt: string; text: string }[] = [];
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: '',
    writeText: async (_: string, text: string) => void (mockFile.text = text),
    toFormFile: async () => new Blob(['{}']),
    download: async (address: string) => {
      await mockFile.isDownloaded;
      mockFile.text = mockCloud.find(({ url }) => url === address)!.text;
      return { status: 200 };
    },
    readText: async () => mockFile.text,
    delete: async () => undefined,
  },
}));
jest.spyOn(logger, 'log').mockImplementation();
jest.spyOn(logger, 'error').mockImplementation();

let now = Date.parse('2026-01-01T00:00:00Z');
jest.spyOn(Date, 'now').mockImplementation(() => (now += 1000));

const server = {
  'POST /v1/auth/loginOrSignup/email/verify': {
    headers: createTokenPair('anna'),
    body: { isSignUp: false, profile: { uid: 'anna' } },
  },
  'POST /app_auth_tokens.refresh': { body: createTokenPair('anna') },
  'GET /v1/user/profile': { body: { uid: 'anna' } },
  'POST /v1/bot/paginate': { body: { bots: [], hasMore: false } },
  'GET /v1/files/query/paginate': () => ({ body: { files: mockCloud } }),
  'POST /storage/upload': { body: { success: true, file: { key: 'k' } } },
  'POST /v1/files/manage/upload': () => {
    const createdAt = new Date(Date.now()).toISOString();
    mockCloud.unshift({ url: createdAt, createdAt, text: mockFile.text });
    return {};
  },
};

const deviceStorages = new Map<string, [string, string][]>();
let currentDevice = '';

function switchTo(device: string): void {
  const keys = SyncStorage.getAllKeys();
  deviceStorages.set(
    currentDevice,
    keys.map((key) => [key, SyncStorage.getItem(key)!]),
  );
  currentDevice = device;
  const moments = new Map(deviceStorages.get(device)).get('moments');
  atomStore.set(momentsAtom, moments ? (JSON.parse(moments) as MomentItem[]) : RESET);
  keys.forEach(SyncStorage.removeItem);
  deviceStorages.get(device)?.forEach(([key, text]) => SyncStorage.setItem(key, text));
}

const signInByEmail = () => signIn('email', () => verifyEmailCode('a@b.c', '123456'));
const addMoment = (id: string) =>
  atomStore.set(momentsAtom, (moments) => [...moments, { id } as MomentItem]);
const remove = (id: string) =>
  atomStore.set(momentsAtom, (moments) => moments.filter((moment) => moment.id !== id));
const getMomentIds = () => readStoredJson<MomentItem[]>('moments', []).map(({ id }) => id);

beforeEach(() => {
  mockCloud.length = 0;
  switchTo('');
  deviceStorages.clear();
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
});

test('a device without changes does not overwrite newer moments of another device', async () => {
  mockApi(server);
  switchTo('phone');
  await signInByEmail();
  addMoment('first');
  await logoutSession();
  await signInByEmail();
  switchTo('browser');
  await signInByEmail();
  expect(getMomentIds()).toEqual(['first']);

  switchTo('phone');
  addMoment('second');
  await logoutSession();
  switchTo('browser');
  await logoutSession();

  switchTo('phone');
  await signInByEmail();
  expect(getMomentIds()).toEqual(['first', 'second']);
  switchTo('browser');
  await signInByEmail();
  expect(getMomentIds()).toEqual(['first', 'second']);
  expect(mockCloud).toHaveLength(2);
});

test('moments of another device appear after the sign-in if their download takes long', async () => {
  mockApi(server);
  switchTo('phone');
  await signInByEmail();
  addMoment('first');
  await logoutSession();
  switchTo('browser');
  await signInByEmail();
  addMoment('second');
  await logoutSession();

  switchTo('phone');
  let finishDownload = (): void => undefined;
  mockFile.isDownloaded = new Promise((resolve) => (finishDownload = resolve));
  jest.useFakeTimers({ doNotFake: ['Date'] });
  const signingIn = signInByEmail();
  await jest.advanceTimersByTimeAsync(15_000);
  await expect(signingIn).resolves.toBe('signedIn');
  expect(getMomentIds()).toEqual(['first']);
  finishDownload();
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(getMomentIds()).toEqual(['first', 'second']);
});

describe('when both devices have changed the moments', () => {
  const UPLOAD = 'POST /v1/files/manage/upload';

  /**
   * Signs in on a phone and in a browser, and stores the same two moments (posts) on both devices.
   * Each test then changes the posts on each device separately.
   */
  async function shareMoments() {
    mockApi(server);
    switchTo('phone');
    await signInByEmail();
    addMoment('old-of-phone');
    addMoment('old-of-browser');
    await logoutSession();
    await signInByEmail();
    switchTo('browser');
    await signInByEmail();
  }

  test('the additions and deletions of both devices are merged', async () => {
    await shareMoments();
    addMoment('new-in-browser');
    remove('old-of-browser');
    switchTo('phone');
    addMoment('new-on-phone');
    remove('old-of-phone');
    await logoutSession();
    switchTo('browser');
    await logoutSession();

    for (const device of ['phone', 'browser']) {
      switchTo(device);
      await signInByEmail();
      expect(getMomentIds().sort()).toEqual(['new-in-browser', 'new-on-phone']);
    }
  });

  test('a backup without a valid date deletes nothing and does not prevent uploads', async () => {
    await shareMoments();
    addMoment('new-in-browser');
    const text = JSON.stringify({ moments: '[{"id":"old-of-phone"},{"id":"undated"}]' });
    mockCloud.unshift({ url: 'undated', createdAt: '', text });
    await logoutSession();
    await signInByEmail();
    expect(getMomentIds().sort()).toEqual([
      'new-in-browser',
      'old-of-browser',
      'old-of-phone',
      'undated',
    ]);
    expect(mockCloud[0]!.text).toContain('new-in-browser');
  });

  test('moments that could not be uploaded are merged at the next sign-in', async () => {
    await shareMoments();
    addMoment('new-in-browser');
    mockApi({ ...server, [UPLOAD]: { status: 500 } });
    await logoutSession();
    mockApi(server);
    switchTo('phone');
    addMoment('new-on-phone');
    await logoutSession();
    switchTo('browser');
    await signInByEmail();
    expect(getMomentIds()).toEqual(expect.arrayContaining(['new-in-browser', 'new-on-phone']));
  });

  test('nothing is uploaded while the backup of the other device cannot be read', async () => {
    await shareMoments();
    addMoment('new-in-browser');
    switchTo('phone');
    addMoment('new-on-phone');
    await logoutSession();
    switchTo('browser');
    const { length } = mockCloud;
    mockApi({ ...server, 'GET /v1/files/query/paginate': { status: 500 } });
    await logoutSession();
    expect(mockCloud).toHaveLength(length);
    await signInByEmail();
    expect(getMomentIds()).toContain('new-in-browser');
    mockApi(server);
    await logoutSession();
    expect(mockCloud[0]!.text).toMatch(/new-in-browser.*new-on-phone|new-on-phone.*new-in-browser/);
  });
});
