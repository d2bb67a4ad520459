import { AxiosError, type AxiosResponse } from 'axios';
import { apiClient } from '@/core/api';
import { setContacts, updateRole } from '@/core/state';
import { changeRoleOptimistically } from './changeRoleOptimistically';
import { getAllRemoteContacts } from './fetchServerRoles';
import {
  createContactToServer,
  deleteContactToServer,
  fetchBotDetail,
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

it('fetches all pages in order', async () => {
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

it('leaves out fields that have changed on the device meanwhile', async () => {
  setContacts(() => [{ id: '1', name: 'Noa', languageCode: 'en' }]);
  post.mockImplementationOnce(async () => {
    updateRole('1', { languageCode: 'ja' });
    return { bots: [{ id: '1', nickname: 'Noah', languageCode: 'en' }], hasMore: false };
  });
  expect(await getAllRemoteContacts()).toEqual([{ id: '1', serverId: '1', name: 'Noah' }]);
});

it('contains all changes that are being sent, even those made while it waits', async () => {
  setContacts(() => [{ id: '1', name: 'Noa' }]);
  let contextCount = 0;
  post.mockImplementationOnce(async () => ({ bots: [{ id: '1', contextCount }], hasMore: false }));
  const change = (memoryCount: number, onSending?: () => void) =>
    changeRoleOptimistically('1', { memoryCount }, async () => {
      await new Promise(process.nextTick);
      onSending?.();
      contextCount = memoryCount;
    });
  void change(1, () => void change(2));
  expect(await getAllRemoteContacts()).toMatchObject([{ memoryCount: 2 }]);
});

it('sets an empty list for deleted backgrounds', async () => {
  const bots = [
    { id: '1', backgroundImages: [] },
    { id: '2', backgroundImages: [], backgroundImage: 'older' },
    { id: '3' },
  ];
  post.mockResolvedValueOnce({ bots, hasMore: false });
  const pictures = (await getAllRemoteContacts()).map(({ backgrounds }) => backgrounds);
  expect(pictures).toEqual([[], ['older'], undefined]);
});

it('creates a role with default settings', async () => {
  post.mockResolvedValueOnce({ id: 'b' });
  expect(await createContactToServer({ id: 'r', msgRange: [2, 3] })).toEqual({ id: 'b' });
  expect(post.mock.calls[0]![1]).toMatchObject({
    clientBotId: 'r',
    minReplies: 2,
    contextCount: 10,
    summaryInterval: 50,
  });
  post.mockRejectedValueOnce(httpFailure(500));
  await expect(createContactToServer({ id: 'r' })).rejects.toThrow();
  post.mockResolvedValueOnce({});
  await expect(createContactToServer({ id: 'r' })).rejects.toThrow();
});

it('sends no request for roles or fields that the server does not know', async () => {
  const noChanges = { success: true };
  expect(await updateContactToServer({ updateInfo: { name: 'x' } })).toEqual(noChanges);
  const updateInfo = { id: 'r', templateId: 't', blockedByUser: true };
  expect(await updateContactToServer({ serverId: 's', updateInfo })).toEqual(noChanges);
  expect(await deleteContactToServer({})).toEqual(noChanges);
  expect(put).not.toHaveBeenCalled();
  expect(remove).not.toHaveBeenCalled();
});

it('distinguishes a deleted role from a failed request', async () => {
  const change = { serverId: 's', updateInfo: { name: 'x' } };
  const [deletedBot, serverError] = [httpFailure(410), httpFailure(500)];
  const deleted = { success: false, hasDeletedOnServer: true, error: deletedBot };
  put.mockRejectedValueOnce(deletedBot);
  expect(await updateContactToServer(change)).toEqual(deleted);
  put.mockRejectedValueOnce(serverError);
  expect(await updateContactToServer(change)).toEqual({ success: false, error: serverError });
  remove.mockRejectedValueOnce(deletedBot);
  expect(await deleteContactToServer({ serverId: 's' })).toEqual(deleted);

  get.mockRejectedValueOnce(Object.assign(new Error('BotNotFound'), { cause: { code: 1009 } }));
  expect(await fetchBotDetail('b')).toEqual({ ok: false, notFound: true });
  get.mockRejectedValueOnce(new AxiosError('Network Error'));
  expect(await fetchBotDetail('b')).toEqual({ ok: false });
});
