import { logger } from '@/core/diagnostics';
import { setContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { fetchMissingConversationIds } from './conversationIds';
import { mergeRolesFromServer, uploadRolesMissingOnServer } from './mergeRolesFromServer';

jest.spyOn(logger, 'error').mockImplementation();
jest.spyOn(logger, 'log').mockImplementation();

test('failed background requests show no error messages', async () => {
  const showError = jest.spyOn(toast, 'error');
  const serviceUnavailable = { status: 503, body: { message: 'Service Unavailable' } };
  const requests = mockApi({
    'POST /v1/bot/paginate': serviceUnavailable,
    'POST /v1/bot/': serviceUnavailable,
    'POST /v1/chat/sync/conversations/batch-import': serviceUnavailable,
  });
  setContacts(() => [{ id: 'a', name: 'Ada' }]);
  const { signal } = new AbortController();
  await mergeRolesFromServer(signal);
  await uploadRolesMissingOnServer(signal);
  await fetchMissingConversationIds(signal);
  expect(new Set(requests).size).toBe(3);
  expect(showError).not.toHaveBeenCalled();
});
