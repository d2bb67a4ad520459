import { apiClient } from '@/core/api';
import { atomStore, favoritesAtom } from '@/core/state';
import type { Contact, FavoriteItem } from '@/model';
import { settings } from '@/platform/settings';
import type { FetchedBackendMessage } from '../sync/serverTypes';
import { convertServerFavoriteToItem, normalizeTransferStatus } from './convertServerFavorite';
import { getImageUri, withSenderInfo } from './favoriteDisplay';
import { getFavoritesByCurrentType, type FavoriteRecord } from './favoritesApi';
import { isFavorited, syncServerMessageFavorites, toggleFavoriteAsync } from './favoritesList';

jest.mock('@/core/api', () => ({
  apiClient: { get: jest.fn(), post: jest.fn(), delete: jest.fn() },
}));
const api = jest.mocked(apiClient);

const item = (changes: Partial<FavoriteItem> = {}): FavoriteItem => ({
  id: 'f',
  messageId: 'm',
  content: 'hi',
  type: 'text',
  createdAt: 1,
  role: 'assistant',
  ...changes,
});

beforeEach(() => {
  jest.resetAllMocks();
  atomStore.set(favoritesAtom, []);
});

it('changes the server first, and keeps the favorite if that fails', async () => {
  await toggleFavoriteAsync(item({ cid: 'c' }));
  expect(api.post).toHaveBeenCalledWith(expect.stringMatching(/favorites\/$/), {
    cid: 'c',
    clientMessageId: 'm',
  });
  api.delete.mockRejectedValueOnce(new Error('offline'));
  await expect(toggleFavoriteAsync(item())).rejects.toThrow('offline');
  expect(isFavorited('m')).toBe(true);
  expect(await toggleFavoriteAsync(item())).toEqual({ success: true, isFavorited: false });
  expect(isFavorited('m')).toBe(false);
});

it('removes a favorite again if the user presses twice during a slow request', async () => {
  let respond = () => {};
  api.post.mockReturnValueOnce(new Promise<void>((resolve) => (respond = resolve)));
  const presses = [1, 2].map(() => toggleFavoriteAsync(item({ cid: 'c' })));
  await Promise.resolve();
  respond();
  expect(await Promise.all(presses)).toMatchObject([{ isFavorited: true }, { isFavorited: false }]);
  expect(api.delete).toHaveBeenCalledTimes(1);
  expect(isFavorited('m')).toBe(false);
});

it('rejects a text that is too long', async () => {
  const toggle = (length: number) => toggleFavoriteAsync(item({ content: 'x'.repeat(length) }));
  expect(await toggle(5001)).toEqual({ success: false, isFavorited: false, reason: 'too_long' });
  expect(await toggle(5000)).toMatchObject({ success: true });
  expect(api.post).not.toHaveBeenCalled();
});

it('updates the favorites from a page of server messages', () => {
  atomStore.set(
    favoritesAtom,
    ['a', 'b', 'other'].map((messageId) => item({ messageId })),
  );
  const message = (id: string, isFavorited?: boolean) =>
    ({
      clientMessageId: id,
      messageId: `server-${id}`,
      senderType: 'USER',
      content: { type: 'user_image', qiniuUrl: 'key' },
      isFavorited,
    }) as FetchedBackendMessage;
  syncServerMessageFavorites([message('a', true), message('b', false), message('other')], 'c');
  expect(atomStore.get(favoritesAtom)).toEqual([
    expect.objectContaining({ id: 'server-a', messageId: 'a', type: 'user_image', cid: 'c' }),
    expect.objectContaining({ messageId: 'other', type: 'text' }),
  ]);
});

const record = (message: object, type = 'TEXT') =>
  ({
    id: 'f',
    cid: 'c',
    clientMessageId: 'm',
    clientMessageTs: 1,
    type,
    message,
  }) as FavoriteRecord;

it('fetches pages until one has the type, and stops if the pages repeat', async () => {
  const page = (loadMoreKey: string, ...favorites: FavoriteRecord[]) => ({
    favorites,
    hasMore: true,
    loadMoreKey,
  });
  const image = record({ type: 'IMAGE' });
  api.get.mockResolvedValueOnce(page('2', record({}))).mockResolvedValueOnce(page('3', image));
  expect(await getFavoritesByCurrentType({ type: 'IMAGE' })).toEqual(page('3', image));

  api.get.mockResolvedValue(page('same'));
  await expect(getFavoritesByCurrentType({ type: 'IMAGE' })).rejects.toThrow('did not advance');

  const controller = new AbortController();
  api.get.mockReset().mockImplementation(async () => {
    controller.abort();
    return page('next');
  });
  await expect(getFavoritesByCurrentType({ type: 'IMAGE' }, controller.signal)).rejects.toThrow();
  expect(api.get).toHaveBeenCalledTimes(1);
});

it.each([
  ['IMAGE', { mediaContent: { url: 'key' } }, { type: 'ai_image' }],
  [
    'AUDIO',
    { senderType: 'USER', mediaContent: { url: '/key', duration: 2 }, extra: { voice_id: 'v' } },
    { type: 'user_voice', audioUrl: `${settings.mediaUrl}key`, duration: 2, voiceId: 'v' },
  ],
  [
    'TRANSFER',
    { transferContent: { amount: 5, status: 'EXPIRED' } },
    { type: 'transfer', content: '{"amount":5,"status":"rejected"}' },
  ],
  ['CARD', {}, { type: 'text', content: '' }],
])('converts a favorite of the type %s', (type, message, expected) => {
  expect(convertServerFavoriteToItem(record({ type, ...message }))).toMatchObject(expected);
});

it('treats unknown transfer states as received', () => {
  expect(['ACCEPTED', 'PENDING', undefined].map(normalizeTransferStatus)).toEqual([
    'received',
    'pending',
    'received',
  ]);
});

it.each([
  ['{"qiniuUrl":"key","url":"x"}', `${settings.storageUrl}key`],
  ['{"qiniuUrl":"https://a/b"}', 'https://a/b'],
  ['http://a/b', 'http://a/b'],
  ['text', null],
])('returns the image URL of %s', (content, uri) => {
  expect(getImageUri(item({ type: 'ai_image', content }))).toBe(uri);
  expect(getImageUri(item({ type: 'user_voice', content }))).toBeNull();
});

it('adds the name of the sender, even if the role was deleted', () => {
  const mia: Contact = { id: 'x', serverId: 'mia', name: 'Mia', avatar: 'a', deleted: false };
  const named = (contacts: Contact[], changes: Partial<FavoriteItem> = {}) => {
    const { contactName, contactAvatar } = withSenderInfo(
      item({ senderId: 'mia', contactAvatar: 'old', ...changes }),
      contacts,
      { name: 'Tom', avatar: 7 } as never,
    );
    return [contactName, contactAvatar];
  };
  expect(named([mia])).toEqual(['Mia', 'a']);
  expect(named([mia], { role: 'user' })).toEqual(['Tom', 'old']);
  const gone = [expect.any(String), undefined];
  expect(named([])).toEqual(gone);
  expect(named([{ ...mia, deleted: true }])).toEqual(gone);
});
