import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { atomStore, momentsAtom, RESET, SyncStorage } from '@/core/state';
import type { Contact, UserProfile } from '@/model';
import { files } from '@/platform/files';
import { mockApi } from '@/session/testing';
import { restoreFromCloud } from './cloudBackup';
import { batchFixContactsIds, generateStableId } from './contactIds';
import { migrateLocalDataToServer, shouldMigrateData } from './legacyDataMigration';
import { restoreMoments } from './restoreMoments';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    download: jest.fn(),
    readText: jest.fn(),
    delete: jest.fn(async () => undefined),
  },
}));

jest.spyOn(logger, 'error').mockImplementation();

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  SyncStorage.setItem('user_id', 'anna');
  jest.clearAllMocks();
});

test('preset roles get the same id on every device, and keep their chats', () => {
  expect(generateStableId('abc', 'ai_105')).toBe('0d5e96a4-0d5e-4481-ad4f-00001e6652bc');
  expect(generateStableId('u1', 'ai_1')).toBe('a8bab17f-a8ba-4f26-95ba-0000fa67f4ac');

  SyncStorage.setItem('chat:ai_1', '[1]');
  const contacts = [{ id: 'ai_1' }, { id: 'own' }, { id: 'ai_2' }] as Contact[];
  const fixed = batchFixContactsIds(contacts, 'u1');
  expect(fixed[1]).toBe(contacts[1]);
  expect(SyncStorage.getItem(`chat:${fixed[0]!.id}`)).toBe('[1]');
  expect(SyncStorage.getAllKeys().filter((key) => key.startsWith('chat:'))).toHaveLength(1);
  expect(batchFixContactsIds(fixed, 'u1')).toEqual(fixed);
});

test.each([
  ['was stored', 200, 'anna', 'restored'],
  ['cannot be downloaded now', 503, 'anna', 'fails'],
  ['arrives after another user has signed in', 200, 'ben', 'fails'],
])('restoring a cloud backup that %s', async (_, status, userAfterwards, expected) => {
  const createdAt = '2026-01-01T00:00:00Z';
  mockApi({
    'GET /v1/files/query/paginate': { body: { files: [{ url: 'https://x.test/b', createdAt }] } },
  });
  jest.mocked(files.download).mockImplementation(async () => {
    SyncStorage.setItem('user_id', userAfterwards);
    return { status };
  });
  jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[{"id":"m"}]' }));
  atomStore.set(momentsAtom, []);
  await expect(restoreFromCloud('anna').catch(() => 'fails')).resolves.toBe(expected);
  expect(atomStore.get(momentsAtom)).toHaveLength(expected === 'restored' ? 1 : 0);
  expect(files.delete).toHaveBeenCalledTimes(1);
});

test.each([
  ['was written without moments', 200, '{"user_id":"anna"}'],
  ['is cut off', 200, '{"moments":"[{'],
  ['has moments that are not a list', 200, '{"moments":"{}"}'],
  ['has moments that cannot be read', 200, '{"moments":"[{"}'],
  ['is gone', 404, ''],
])('a backup that %s is skipped, and an older one is restored', async (_, status, text) => {
  const createdAt = '2026-01-01T00:00:00Z';
  const backup = (url: string) => ({ url, createdAt });
  mockApi({
    'GET /v1/files/query/paginate': { body: { files: ['new', 'old'].map(backup) } },
  });
  let copy = '';
  jest.mocked(files.download).mockImplementation(async (url) => {
    copy = url === 'new' ? text : JSON.stringify({ moments: '[{"id":"m"}]' });
    return { status: url === 'new' ? status : 200 };
  });
  jest.mocked(files.readText).mockImplementation(async () => copy);
  await expect(restoreFromCloud('anna')).resolves.toBe('restored');
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'm' }]);
});

test('if the only backup is gone, the sign-in continues but a manual restore fails', async () => {
  mockApi({ 'GET /v1/files/query/paginate': { body: { files: [{ url: 'a', createdAt: '' }] } } });
  jest.mocked(files.download).mockResolvedValue({ status: 410 });
  await expect(restoreMoments('anna', { isNew: false })).resolves.toEqual({ needsBackup: false });
  await expect(restoreFromCloud('anna')).rejects.toThrow('The backup is gone');
});

test('if the copy on the device is corrupt, the cloud backup is restored', async () => {
  SyncStorage.setItem('moments_account_backup:prod:anna', '{"version":1,"userId":"anna","mom');
  mockApi({ 'GET /v1/files/query/paginate': { body: { files: [{ url: 'a', createdAt: '' }] } } });
  jest.mocked(files.download).mockResolvedValue({ status: 200 });
  jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[{"id":"m"}]' }));
  atomStore.set(momentsAtom, RESET);
  await expect(restoreMoments('anna', { isNew: false })).resolves.toEqual({ needsBackup: false });
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'm' }]);
});

describe('the local profile of an early app version', () => {
  const account = { id: 'anna', name: '', status: '' } as UserProfile;
  const kept = { id: 'local-1', createdAt: 1, name: 'Anna', birthday: '20000131' };

  beforeEach(() => {
    SyncStorage.setItem('profile', JSON.stringify(kept));
    SyncStorage.setItem('moments', '[{"id":"m","userId":"local-1"}]');
  });

  test('moves to an account without a profile', async () => {
    expect(shouldMigrateData(account)).toBe(true);
    expect(shouldMigrateData({ ...account, name: 'Ann' })).toBe(false);
    const patch = jest.spyOn(apiClient, 'patch');
    const calls = mockApi();
    await expect(migrateLocalDataToServer(account)).resolves.toBe(true);
    expect(calls[0]).toBe('POST /v1/user/profile/bind-client-uid');
    expect(JSON.parse(JSON.stringify(patch.mock.calls[0]))).toEqual([
      '/v1/user/profile',
      { nickname: 'Anna', birthday: '2000-01-31' },
    ]);
    expect(atomStore.get(momentsAtom)).toEqual([{ id: 'm', userId: 'anna' }]);
    expect(shouldMigrateData(account)).toBe(false);
  });

  test('stays on the device if the response is lost, but the moments already belong to the account', async () => {
    expectLogs('本地资料迁移失败');
    mockApi({ 'PATCH /v1/user/profile': { status: 0 } });
    await expect(migrateLocalDataToServer(account)).resolves.toBe(false);
    expect(shouldMigrateData(account)).toBe(true);
    expect(atomStore.get(momentsAtom)).toEqual([{ id: 'm', userId: 'anna' }]);
  });
});
