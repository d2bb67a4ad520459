import { RESET } from 'jotai/utils';
import { logger } from '@/core/diagnostics';
import { momentsAtom, readStoredJson, store, SyncStorage } from '@/core/state';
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
const idsOfMoments = () => readStoredJson<MomentItem[]>('moments', []).map(({ id }) => id);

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
