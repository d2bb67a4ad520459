import type { MetadataFreeImageUri } from '@/platform/images';
import { apiClient } from '../api';
import { checkImage, getFileExtension, uploadJson } from '.';

jest.mock('../api', () => ({ apiClient: { get: jest.fn(), post: jest.fn() } }));
jest.mock('@/platform/files', () => ({ files: { toFormFile: async () => new Blob(['{}']) } }));
jest.mock('@/platform/settings', () => ({
  settings: {
    appId: 'app',
    provisionUrl: 'https://tokens.test',
    storageUploadUrl: 'https://storage.test/upload',
    storageUrl: 'https://cdn.test/',
  },
}));

const get = jest.mocked(apiClient.get);
const post = jest.mocked(apiClient.post);
const REGISTER = '/v1/files/manage/upload';

beforeEach(() => {
  jest.clearAllMocks();
  get.mockResolvedValue({ token: 't' });
  post.mockResolvedValue({ success: true, file: { key: 'k', hash: 'h', size: null } });
});

const registered = () => post.mock.calls.filter(([path]) => path === REGISTER);

test('an uploaded backup is added to the account, without null fields', async () => {
  await uploadJson('file:///a.json');
  expect(get).toHaveBeenCalledWith('https://tokens.test/qiniu/provision', {
    type: 'OTHER',
    'corvel-project-id': 'app',
  });
  const fields = post.mock.calls[0]![1] as Iterable<[name: string, value: unknown]>;
  expect(Array.from(fields, ([name]) => name)).toEqual(['file', 'token']);
  expect(registered()).toEqual([[REGISTER, { key: 'k', hash: 'h' }]]);
});

test('a backup that the storage rejects is not added to the account', async () => {
  post.mockResolvedValueOnce({ success: false });
  await expect(uploadJson('file:///a.json')).rejects.toThrow();
  expect(registered()).toEqual([]);
});

test.each([
  ['before the token', 0, 0],
  ['after the token', 1, 0],
  ['after the upload', 2, 1],
])('a change of account %s stops the upload without an error', async (_, checksPassed, uploads) => {
  let checks = 0;
  await uploadJson('file:///a.json', () => checks++ < checksPassed);
  expect(post).toHaveBeenCalledTimes(uploads);
  expect(registered()).toEqual([]);
});

test('a rejected image still has its URL', async () => {
  post.mockResolvedValueOnce({ success: true, file: { key: 'face.jpg' } });
  post.mockResolvedValueOnce({ success: false });
  await expect(checkImage('file:///face.png' as MetadataFreeImageUri)).resolves.toEqual({
    success: false,
    imageUrl: 'https://cdn.test/face.jpg',
    file: { key: 'face.jpg' },
  });
});

test.each([
  ['a/b.tar.gz', 'gz'],
  ['voice', 'voice'],
  ['', ''],
])('the extension of "%s" is "%s"', (path, extension) => {
  expect(getFileExtension(path)).toBe(extension);
});
