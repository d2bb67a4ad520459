import { apiClient } from '@/core/api';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, contactsAtom, groupsAtom } from '@/core/state';
import type { ChatDetails } from '@/store/sync';
import {
  applyMessageBubbleStyleToChats,
  getServerIdsOfAllChats,
} from './applyMessageBubbleStyleToChats';

const get = jest.spyOn(apiClient, 'get');
const put = jest.spyOn(apiClient, 'put');

test('each chat gets the bubble once, and keeps its latest read-receipt style', async () => {
  atomStore.set(contactsAtom, [{ cid: 'a' }, { cid: undefined }, { cid: 'b' }] as never);
  atomStore.set(groupsAtom, [{ cid: 'b' }, { cid: 'c' }] as never);
  const cachedKey = [queryKeys.chatDetails, 'a'];
  queryClient.setQueryData(cachedKey, {
    createdAt: '',
    chatBubbleSource: 'CUSTOM',
    customChatBubbleConfig: {},
    readStyleItemId: null,
  });
  get.mockResolvedValue({ readStyleItemId: 'paw' });
  put.mockResolvedValue({});

  const cids = getServerIdsOfAllChats();
  expect(cids).toEqual(['a', 'b', 'c']);
  await applyMessageBubbleStyleToChats('moon', cids);
  const style = { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId: 'moon' };
  expect(put.mock.calls.map(([, body]) => body)).toEqual(
    expect.arrayContaining([
      { cid: 'a', ...style, readStyleItemId: 'paw' },
      { cid: 'b', ...style, readStyleItemId: 'paw' },
      { cid: 'c', ...style, readStyleItemId: 'paw' },
    ]),
  );
  expect(queryClient.getQueryData<ChatDetails>(cachedKey)).toEqual({
    createdAt: '',
    ...style,
    readStyleItemId: null,
  });
  expect(queryClient.getQueryData([queryKeys.chatDetails, 'b'])).toBeUndefined();

  const invalidate = jest.spyOn(queryClient, 'invalidateQueries').mockClear();
  put.mockRejectedValueOnce(new Error('down'));
  await expect(applyMessageBubbleStyleToChats('moon', cids)).rejects.toThrow('down');
  // The other chats now have the new bubble style, so their cached details are outdated.
  expect(invalidate).toHaveBeenCalledWith({ queryKey: [queryKeys.chatDetails] });
  queryClient.clear();
});
