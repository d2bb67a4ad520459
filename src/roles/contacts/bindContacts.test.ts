import { logger } from '@/core/diagnostics';
import { setContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { serveApi } from '@/session/testing';
import { bindConversations, createMissingBots, mergeServerContacts } from './bindContacts';

jest.spyOn(logger, 'error').mockImplementation();
jest.spyOn(logger, 'log').mockImplementation();

test('failed background requests show no error messages', async () => {
  const tell = jest.spyOn(toast, 'error');
  const trouble = { status: 503, body: { message: 'Service Unavailable' } };
  const calls = serveApi({
    'POST /v1/bot/paginate': trouble,
    'POST /v1/bot/': trouble,
    'POST /v1/chat/sync/conversations/batch-import': trouble,
  });
  setContacts(() => [{ id: 'a', name: 'Ada' }]);
  const { signal } = new AbortController();
  await mergeServerContacts(signal);
  await createMissingBots(signal);
  await bindConversations(signal);
  expect(new Set(calls).size).toBe(3);
  expect(tell).not.toHaveBeenCalled();
});
