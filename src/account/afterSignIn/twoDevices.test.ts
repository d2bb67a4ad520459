import { logger } from '@/core/diagnostics';
import { momentsAtom, readStoredJson, RESET, store, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { logoutSession } from '@/session';
import { serveApi, tokensOf } from '@/session/testing';
import { verifyEmailCode } from '../auth/authApi';
import { signIn } from '../auth/signIn';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
const mockFile = { text: '' };
const mockCloud: { url: string; createdAt: string; text: string }[] = [];
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: '',
    writeText: async (_: string, text: string) => void (mockFile.text = text),
    toFormFile: async () => new Blob(['{}']),
    download: async (address: string) => {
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
    headers: tokensOf('anna'),
    body: { isSignUp: false, profile: { uid: 'anna' } },
  },
  'POST /app_auth_tokens.refresh': { body: tokensOf('anna') },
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

const stores = new Map<string, [string, string][]>();
let inHand = '';

function take(device: string): void {
  const keys = SyncStorage.getAllKeys();
  stores.set(
    inHand,
    keys.map((key) => [key, SyncStorage.getItem(key)!]),
  );
  inHand = device;
  const moments = new Map(stores.get(device)).get('moments');
  store.set(momentsAtom, moments ? (JSON.parse(moments) as MomentItem[]) : RESET);
  keys.forEach(SyncStorage.removeItem);
  stores.get(device)?.forEach(([key, text]) => SyncStorage.setItem(key, text));
}

const enter = () => signIn('email', () => verifyEmailCode('a@b.c', '123456'));
const add = (id: string) => store.set(momentsAtom, (moments) => [...moments, { id } as MomentItem]);
const remove = (id: string) =>
  store.set(momentsAtom, (moments) => moments.filter((moment) => moment.id !== id));
const idsOfMoments = () => readStoredJson<MomentItem[]>('moments', []).map(({ id }) => id);

beforeEach(() => {
  mockCloud.length = 0;
  stores.clear();
  take('');
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
});

test('a device on which nothing has changed hides no newer moments of another one', async () => {
  serveApi(server);
  take('phone');
  await enter();
  add('first');
  await logoutSession();
  await enter();
  take('browser');
  await enter();
  expect(idsOfMoments()).toEqual(['first']);

  take('phone');
  add('second');
  await logoutSession();
  take('browser');
  await logoutSession();

  take('phone');
  await enter();
  expect(idsOfMoments()).toEqual(['first', 'second']);
  take('browser');
  await enter();
  expect(idsOfMoments()).toEqual(['first', 'second']);
  expect(mockCloud).toHaveLength(2);
});

describe('when both devices have changed the moments', () => {
  const UPLOAD = 'POST /v1/files/manage/upload';

  /** Both begin with the same two moments. */
  async function shareMoments() {
    serveApi(server);
    take('phone');
    await enter();
    add('old-of-phone');
    add('old-of-browser');
    await logoutSession();
    await enter();
    take('browser');
    await enter();
  }

  test('what each has added is there once, and what each has deleted is nowhere', async () => {
    await shareMoments();
    add('new-in-browser');
    remove('old-of-browser');
    take('phone');
    add('new-on-phone');
    remove('old-of-phone');
    await logoutSession();
    take('browser');
    await logoutSession();

    for (const device of ['phone', 'browser']) {
      take(device);
      await enter();
      expect(idsOfMoments().sort()).toEqual(['new-in-browser', 'new-on-phone']);
    }
  });

  test('those that could not be uploaded join the others at the next sign-in', async () => {
    await shareMoments();
    add('new-in-browser');
    serveApi({ ...server, [UPLOAD]: { status: 500 } });
    await logoutSession();
    serveApi(server);
    take('phone');
    add('new-on-phone');
    await logoutSession();
    take('browser');
    await enter();
    expect(idsOfMoments()).toEqual(expect.arrayContaining(['new-in-browser', 'new-on-phone']));
  });

  test('a backup that cannot be read now is not hidden by a newer one', async () => {
    await shareMoments();
    add('new-in-browser');
    take('phone');
    add('new-on-phone');
    await logoutSession();
    take('browser');
    const { length } = mockCloud;
    serveApi({ ...server, 'GET /v1/files/query/paginate': { status: 500 } });
    await logoutSession();
    expect(mockCloud).toHaveLength(length);
    await enter();
    expect(idsOfMoments()).toContain('new-in-browser');
    serveApi(server);
    await logoutSession();
    expect(mockCloud[0]!.text).toMatch(/new-in-browser.*new-on-phone|new-on-phone.*new-in-browser/);
  });
});
