import { atomStore, momentsAtom, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import {
  deleteExportedName,
  downloadBackup,
  exportAllData,
  getExportedNames,
  replaceInChunks,
  restoreLocalMomentsBackup,
  saveLocalMomentsBackup,
} from '..';

jest.mock('expo-router', () => ({ router: {} }));
const mockDownloads = new Map<string, string>();
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    writeText: jest.fn(async () => undefined),
    delete: async () => undefined,
    download: async (url: string, path: string) => {
      mockDownloads.set(path, `content of ${url}`);
      return { status: 200 };
    },
    readText: async (path: string) => mockDownloads.get(path),
  },
}));

const KEY = 'moments_account_backup:prod:a%2Fb%20c';
const USER = 'a/b c';
const MOMENTS = '[{"id":"m1"}]';

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  SyncStorage.setItem('user_id', USER);
});

describe('the moments of a signed-out account', () => {
  test('are restored for their owner', () => {
    SyncStorage.setItem('moments', MOMENTS);
    saveLocalMomentsBackup();
    const saved = SyncStorage.getItem(KEY);
    jest.spyOn(Date, 'now').mockReturnValueOnce(1);
    saveLocalMomentsBackup();
    expect(SyncStorage.getItem(KEY)).toBe(saved);

    SyncStorage.removeItem('moments');
    atomStore.set(momentsAtom, [] as MomentItem[]);
    SyncStorage.removeItem('moments');
    expect(restoreLocalMomentsBackup(USER)).toEqual({ savedAt: expect.any(Number) });
    expect(SyncStorage.getItem('moments')).toBe(MOMENTS);
    expect(atomStore.get(momentsAtom)).toEqual([{ id: 'm1' }]);
  });

  test.each([
    ['another account', 'ben', {}, 'Account changed'],
    ['the backup of another user', USER, { userId: 'ben' }, 'Invalid'],
    ['a backup of a later version', USER, { version: 2 }, 'Invalid'],
    ['moments that are not a list', USER, { moments: '{}' }, 'Invalid'],
  ])('are not restored for %s', (_, userId, changes, message) => {
    const entry = { version: 1, userId: USER, savedAt: 1, moments: MOMENTS, ...changes };
    SyncStorage.setItem(KEY, JSON.stringify(entry));
    expect(() => restoreLocalMomentsBackup(userId)).toThrow(message);
    expect(SyncStorage.getItem('moments')).toBeNull();
  });

  test('cannot be saved without an owner', () => {
    SyncStorage.removeItem('user_id');
    SyncStorage.setItem('moments', '[]');
    expect(saveLocalMomentsBackup).not.toThrow();
    SyncStorage.setItem('moments', MOMENTS);
    expect(saveLocalMomentsBackup).toThrow('without an owner');
  });
});

test('lists exported files, including one from an early app version', async () => {
  SyncStorage.setItem('sync_data_file_name', '2020-01-01_00-00-00.json');
  SyncStorage.setItem('moments', MOMENTS);
  const name = await exportAllData();
  expect(name).toMatch(/^\d{4}-\d\d-\d\d_\d\d-\d\d-\d\d\.json$/);
  expect(files.writeText).toHaveBeenCalledWith(
    `file:///documents/${name}`,
    JSON.stringify({ moments: MOMENTS, user_id: USER }, null, 2),
  );
  expect(getExportedNames()).toEqual(['2020-01-01_00-00-00.json', name]);
  deleteExportedName(name);
  expect(getExportedNames()).toEqual(['2020-01-01_00-00-00.json']);
});

test('simultaneous downloads do not overwrite each other', async () => {
  await expect(Promise.all(['a', 'b'].map(downloadBackup))).resolves.toEqual([
    'content of a',
    'content of b',
  ]);
});

describe('ids in a long text', () => {
  const SIZE = 50;
  const replace = (text: string, pairs: { oldId: string; newId: string }[]) =>
    replaceInChunks(text, pairs, SIZE, 4, 0);

  test.each(['', 'new', 'a-longer-new-id'])(
    'are replaced by "%s" at every position',
    async (newId) => {
      for (let at = SIZE - 12; at <= SIZE + 2; at += 1) {
        const text = `${'x'.repeat(at)}old-old-idold-id${'y'.repeat(2 * SIZE)}`;
        const pairs = [
          { oldId: 'old-id', newId },
          { oldId: '', newId: 'never' },
          { oldId: 'xy', newId: 'z' },
        ];
        const expected = text.replaceAll('old-id', newId).replaceAll('xy', 'z');
        await expect(replace(text, pairs)).resolves.toBe(expected);
      }
    },
  );

  test('are replaced with a pause after ten chunks', async () => {
    const timer = jest.spyOn(globalThis, 'setTimeout');
    await replace('x'.repeat(20 * SIZE), [{ oldId: 'o', newId: 'n' }]);
    expect(timer).toHaveBeenCalledTimes(1);
  });
});
