import { AxiosError, type AxiosResponse } from 'axios';
import { apiClient } from '@/core/api';
import {
  createContactToServer,
  deleteContactToServer,
  fetchBotDetail,
  getAllRemoteContacts,
  updateContactToServer,
} from './serverContacts';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn(), put: jest.fn(), delete: jest.fn() },
}));
const { get, post, put, delete: remove } = jest.mocked(apiClient);

beforeEach(() => jest.resetAllMocks());

const httpFailure = (status: number) =>
  new AxiosError('x', undefined, undefined, undefined, { status } as AxiosResponse);

it('reads all pages in order', async () => {
  post.mockResolvedValueOnce({ bots: [{ id: '1' }], hasMore: true, loadMoreKey: 'next' });
  post.mockResolvedValueOnce({ bots: [{ id: '2' }], hasMore: false, loadMoreKey: '' });
  expect((await getAllRemoteContacts(true)).map(({ id }) => id)).toEqual(['1', '2']);
  expect(post.mock.calls.map(([, body]) => body)).toEqual([
    { limit: 100, loadMoreKey: '', withDeleted: true },
    { limit: 100, loadMoreKey: 'next', withDeleted: true },
  ]);

  post.mockResolvedValueOnce({ bots: [], hasMore: true, loadMoreKey: 'next' });
  post.mockRejectedValueOnce(httpFailure(500));
  await expect(getAllRemoteContacts()).rejects.toThrow();
});

it('creates a role with the settings that it lacks', async () => {
  post.mockResolvedValueOnce({ id: 'b' });
  expect(await createContactToServer({ id: 'r', msgRange: [2, 3] })).toEqual({ id: 'b' });
  expect(post.mock.calls[0]![1]).toMatchObject({
    clientBotId: 'r',
    minReplies: 2,
    contextCount: 10,
    summaryInterval: 50,
  });
  post.mockRejectedValueOnce(httpFailure(500));
  expect(await createContactToServer({ id: 'r' })).toBe(false);
});

it('asks the server about nothing that it does not know', async () => {
  const nothing = { success: true };
  expect(await updateContactToServer({ updateInfo: { name: 'x' } })).toEqual(nothing);
  const updateInfo = { id: 'r', templateId: 't', blockedByUser: true };
  expect(await updateContactToServer({ serverId: 's', updateInfo })).toEqual(nothing);
  expect(await deleteContactToServer({})).toEqual(nothing);
  expect(put).not.toHaveBeenCalled();
  expect(remove).not.toHaveBeenCalled();
});

it('tells a role that is gone from a request that failed', async () => {
  const change = { serverId: 's', updateInfo: { name: 'x' } };
  const gone = { success: false, hasDeletedOnServer: true };
  put.mockRejectedValueOnce(httpFailure(410));
  expect(await updateContactToServer(change)).toEqual(gone);
  put.mockRejectedValueOnce(httpFailure(500));
  expect(await updateContactToServer(change)).toEqual({ success: false, isUntold: true });
  put.mockRejectedValueOnce({ status: 400, message: 'Too long' });
  expect(await updateContactToServer(change)).toEqual({ success: false });
  remove.mockRejectedValueOnce(httpFailure(410));
  expect(await deleteContactToServer({ serverId: 's' })).toEqual(gone);

  get.mockRejectedValueOnce(Object.assign(new Error('BotNotFound'), { cause: { code: 1009 } }));
  expect(await fetchBotDetail('b')).toEqual({ ok: false, notFound: true });
  get.mockRejectedValueOnce(new AxiosError('Network Error'));
  expect(await fetchBotDetail('b')).toEqual({ ok: false });
});
