import { files } from '@/platform/files';
import { homeScreenWidget } from '@/platform/widget';
import { API_STORAGES } from '../app';
import {
  cacheContactsAvatars,
  getFileName,
  getMsgWidgetData,
  copyAvatarForWidget,
  showChatInWidget,
  syncGeneralDataToWidget,
  type HomeScreenWidgetChat,
} from './index';

/** The files that exist in the simulated file system. */
const mockFilePaths = new Set<string>();
let mockBeforeCompression = async (): Promise<void> => undefined;
jest.mock('@/platform/images', () => ({
  getSizeInPixels: async () => ({ width: 1000, height: 3000 }),
  resizeToJpeg: async () => {
    await mockBeforeCompression();
    mockFilePaths.add('file:///tmp/small.jpg');
    return { uri: 'file:///tmp/small.jpg' };
  },
}));

const CACHE = 'file:///group/widget_cache/';

const conversation: HomeScreenWidgetChat = {
  id: 'c1',
  name: 'Noa',
  avatar: 12,
  lastMessage: '100',
  lastMessageRole: 'assistant',
  lastMessageType: 'text',
};

const stored = new Map<string, string>();
let download: jest.SpyInstance<Promise<{ status: number }>, Parameters<typeof files.download>>;
/** The size in bytes that the simulated file system returns for each file. */
let size: number | undefined;

beforeEach(() => {
  stored.clear();
  mockFilePaths.clear();
  size = undefined;
  jest.spyOn(homeScreenWidget, 'setValue').mockImplementation(async (key, text) => {
    stored.set(key, text);
  });
  jest.replaceProperty(homeScreenWidget, 'cacheDirectory', CACHE);
  jest.spyOn(files, 'makeDirectory').mockResolvedValue();
  jest
    .spyOn(files, 'getInfo')
    .mockImplementation(async (uri) => ({ exists: mockFilePaths.has(uri), size }));
  jest.spyOn(files, 'delete').mockImplementation(async (uri) => {
    mockFilePaths.delete(uri);
  });
  jest.spyOn(files, 'move').mockImplementation(async (from, to) => {
    if (!mockFilePaths.delete(from)) throw new Error('File not found');
    mockFilePaths.add(to);
  });
  download = jest.spyOn(files, 'download').mockImplementation(async (_url, to) => {
    mockFilePaths.add(to);
    return { status: 200 };
  });
});
afterEach(() => jest.restoreAllMocks());

it.each([
  ['text', 'Noa', 'icon', '100'],
  ['transfer', 'Noa', 'icon', '[轉帳]100'],
  ['tap', 'Noa', 'icon', '[對方拍了拍你]'],
  ['text_empty', 'tascal', 'default_avatar', '[暫無消息]'],
])('shows a message of the type "%s"', async (lastMessageType, name, avatar, lastMessage) => {
  const record = { ...conversation, lastMessageType, name, avatar, lastMessage };
  await expect(getMsgWidgetData({ ...conversation, lastMessageType })).resolves.toEqual(record);
});

it('shows nothing if the last message is from the user', async () => {
  const write = jest.spyOn(homeScreenWidget, 'setMessage');
  await showChatInWidget({ ...conversation, lastMessageRole: 'user' });
  expect(write).not.toHaveBeenCalled();
});

it('does not reject if the widget cannot be updated', async () => {
  jest.spyOn(homeScreenWidget, 'setMessage').mockRejectedValue(new Error('no module'));
  const reload = jest.spyOn(homeScreenWidget, 'reload').mockRejectedValue(new Error('no module'));
  await showChatInWidget(conversation);
  expect(reload).toHaveBeenCalled();
});

it('keeps the newer message if the avatar of an older one is downloaded later', async () => {
  const write = jest.spyOn(homeScreenWidget, 'setMessage');
  let finishDownload = (_response: { status: number }) => {};
  download.mockReturnValueOnce(new Promise((resolve) => (finishDownload = resolve)));
  const showOlder = showChatInWidget({ ...conversation, avatar: 'https://cdn/a.png' });
  await showChatInWidget({ ...conversation, lastMessage: 'newer' });
  finishDownload({ status: 200 });
  await showOlder;
  expect(write).toHaveBeenCalledTimes(1);
  expect(write.mock.lastCall?.[1]).toContain('newer');
});

it('gives the widget the current tokens', async () => {
  localStorage.setItem(API_STORAGES.ACCESS_TOKEN, 'a');
  localStorage.setItem(API_STORAGES.REFRESH_TOKEN, 'r');
  await syncGeneralDataToWidget();
  expect(stored.get('request_token')).toBe('{"accessToken":"a","refreshToken":"r"}');
  localStorage.clear();
  await syncGeneralDataToWidget();
  expect(stored.get('request_token')).toBe('{"accessToken":null,"refreshToken":null}');
});

it('downloads an avatar once and deletes the one that it replaces', async () => {
  mockFilePaths.add(`${CACHE}old.png`);
  const path = await copyAvatarForWidget('https://cdn/x/new.jpg?s=1', 'https://cdn/x/old.png');
  await Promise.resolve();
  expect(path).toBe(`${CACHE}new.jpg`);
  await copyAvatarForWidget('https://cdn/x/new.jpg?s=2', 'https://cdn/x/new.jpg?s=1');
  expect(download).toHaveBeenCalledTimes(1);
  await new Promise((resolve) => setTimeout(resolve));
  expect([...mockFilePaths]).toEqual([path]);
});

it.each(['FhXy', 'FhXy.JPG', 'FhXy.avif'])('downloads the avatar %s once', async (name) => {
  await copyAvatarForWidget(`https://cdn/x/${name}?s=1`);
  await expect(copyAvatarForWidget(`https://cdn/x/${name}?s=2`)).resolves.toBe(`${CACHE}FhXy.jpg`);
  expect(download).toHaveBeenCalledTimes(1);
});

it('returns only the path of the compressed avatar, also while another call compresses it', async () => {
  size = 3_000_000;
  let pathDuringCompression = '';
  mockBeforeCompression = async () => {
    mockBeforeCompression = async () => undefined;
    pathDuringCompression = await copyAvatarForWidget('https://cdn/a.png');
  };
  await expect(copyAvatarForWidget('https://cdn/a.png')).resolves.toBe(`${CACHE}a.jpg`);
  expect(pathDuringCompression).toBe(`${CACHE}a.jpg`);
  expect([...mockFilePaths]).toEqual([`${CACHE}a.jpg`]);
});

it('keeps downloads inside the cache, and returns the URL of an avatar that cannot be cached', async () => {
  allowLogs('Failed to copy an avatar');
  const path = await copyAvatarForWidget('https://cdn/..%2F..%2Fdocuments%2Fnotes.jpg');
  expect(path.startsWith(CACHE)).toBe(true);
  expect(decodeURIComponent(path).split('/')).not.toContain('..');
  download.mockResolvedValue({ status: 404 });
  await expect(copyAvatarForWidget('https://cdn/gone.png')).resolves.toBe('https://cdn/gone.png');
  download.mockRejectedValue(new Error('offline'));
  await expect(copyAvatarForWidget('https://cdn/far.png')).resolves.toBe('https://cdn/far.png');
});

it('caches the first five different avatars', async () => {
  const avatars = ['a', 'a', 'b', 'c', 'd', 'e', 'f', 'g'].map((name) => `https://cdn/${name}.png`);
  cacheContactsAvatars(avatars.map((avatar) => ({ avatar })));
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(
    download.mock.calls
      .map(([url]) => getFileName(url))
      .sort()
      .join(''),
  ).toBe('abcde');
});

it('returns the file name of a URL', () => {
  expect(getFileName('/a/b.c.jpg?s=1#top')).toBe('b.c');
});
