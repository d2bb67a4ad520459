import { atomStore, getGroupById, groupsAtom } from '@/core/state';
import type { ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import { getUnreadCount, setUnreadCount } from '@/roles/unread/unreadCounts';
import { mockApi } from '@/session/testing';
import { createTestDatabase } from '@/store/db/testing';
import { MessageRepository } from '@/store/messages/MessageRepository';
import { deleteGroupOnServerAndDevice } from './deleteGroupOnServerAndDevice';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

const tell = jest.spyOn(toast, 'error').mockReturnValue('');

beforeEach(async () => {
  await createTestDatabase();
  tell.mockClear();
  atomStore.set(groupsAtom, [{ id: 'local', cid: 'room' } as ChatGroup]);
  setUnreadCount('local', 2);
  await MessageRepository.insert('room', { id: '1', role: 'user', content: 'hi', createdAt: 9 });
});

const gone = { message: 'ConversationNotFound' };

/**
 * Simulates losing the response to the first request. All later requests get the given response.
 */
function loseOnce(answer: object) {
  const answers = [{ status: 0 }, answer];
  return () => answers.shift() ?? answer;
}

test.each([
  ['the server dismisses the group', {}, true],
  ['another device has dismissed the group', { status: 404, body: gone }, true],
  ['the server is down', { status: 503 }, false],
  ['both responses are lost', { status: 0 }, false],
  ['only the first response is lost', loseOnce({ status: 404, body: gone }), true],
])(
  'the group is removed from the device only if the server has removed it: %s',
  async (_, answer, isDismissed) => {
    mockApi({ 'POST /v1/chat/conversations/manage/dismiss': answer });
    await expect(deleteGroupOnServerAndDevice('local')).resolves.toBe(isDismissed);
    expect(!!getGroupById('local')?.deleted).toBe(isDismissed);
    await expect(MessageRepository.getCount('room')).resolves.toBe(isDismissed ? 0 : 1);
    expect(getUnreadCount('local')).toBe(isDismissed ? 0 : 2);
    expect(tell.mock.calls.length > 0).toBe(!isDismissed);
  },
);

test('the group is hidden before its messages are deleted, in case the app closes meanwhile', async () => {
  mockApi({ 'POST /v1/chat/conversations/manage/dismiss': {} });
  let isHidden: boolean | undefined;
  jest.spyOn(MessageRepository, 'deleteAllByChatId').mockImplementationOnce(async () => {
    isHidden = getGroupById('local')?.deleted;
  });
  await deleteGroupOnServerAndDevice('local');
  expect(isHidden).toBe(true);
});
