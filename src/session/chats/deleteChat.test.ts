import { logger } from '@/core/diagnostics';
import { setContacts, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { deleteChat, registerSessionEndHandlers } from '..';
import { mockApi } from '../testing';

jest.mock('expo-router', () => ({ router: {} }));
jest.spyOn(logger, 'log').mockImplementation();

const CHAT = 'mika';
const CLEAR = 'POST /v1/chat/conversations/manage/clear';
const cancelBlockedFlows = jest.fn();
registerSessionEndHandlers({
  cancelMessagesFromBlockedRole: cancelBlockedFlows,
  cancelMessagesFromAllBlockedRoles: () => undefined,
  deleteBubbleStyles: () => undefined,
  stopBackgroundMessages: () => undefined,
  deleteDraftImage: () => undefined,
  deleteLastPost: () => undefined,
  deleteGiftOrders: () => undefined,
  deletePendingCalls: () => undefined,
});

beforeEach(async () => {
  await createTestDatabase();
  await MessageRepository.insert(CHAT, { id: '1', role: 'user', content: 'hi', createdAt: 9 });
  SyncStorage.setItem(`role_recall_thoughts:${CHAT}`, '{}');
  SyncStorage.setItem(`sync_meta:${CHAT}`, '{}');
});

test.each([
  ['the server clears it, too', 'cid', { body: { clearMessagesTs: 7 } }, 'done', 7],
  ['the server cannot be reached', 'cid', { status: 503 }, 'rejects', undefined],
  ['the server does not know it', undefined, {}, 'done', undefined],
])('deletes the messages on the device when %s', async (_, cid, reply, outcome, clearedUpTo) => {
  setContacts(() => [{ id: CHAT, cid } as Contact]);
  const calls = mockApi({ [CLEAR]: reply });
  const result = deleteChat(CHAT).then(
    () => 'done',
    () => 'rejects',
  );
  await expect(result).resolves.toBe(outcome);
  expect(calls).toEqual(cid ? [CLEAR] : []);
  expect(cancelBlockedFlows).toHaveBeenLastCalledWith(CHAT);
  expect(SyncStorage.getItem(`role_recall_thoughts:${CHAT}`)).toBeNull();
  await expect(MessageRepository.getLatest(CHAT)).resolves.toBeFalsy();
  await expect(MessageRepository.getSyncMeta(CHAT)).resolves.toMatchObject(
    clearedUpTo ? { clearMessagesTs: clearedUpTo } : { lastSyncedAt: 0 },
  );
});
