import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { checkInForToday } from './checkInForToday';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

const PATH = '/v1/campaign/checkin/';
const SUCCESS_TEXT = i18n.t('签到成功！获得 {{count}} Pirra', { count: 80 });

test.each([
  [
    'that counts although the server has failed shows its reward instead of the error',
    { status: 500 },
    [[SUCCESS_TEXT, API_ERROR_TOAST]],
  ],
  [
    'that was already done on another device shows no reward',
    { status: 400, body: { toast: 'Done' } },
    [],
  ],
  [
    'whose response has no record still counts',
    { body: { checkin: null } },
    [[i18n.t('今天已签到～'), { id: 'checkin-toast' }]],
  ],
])('a check-in %s', async (_, response, shownToasts) => {
  const success = jest.spyOn(toast, 'success').mockClear();
  mockApi({
    [`POST ${PATH}`]: response,
    [`GET ${PATH}today`]: { body: { checkin: { rewardPoints: 80 } } },
  });
  await expect(checkInForToday(false)).resolves.toBe(true);
  expect(success.mock.calls).toEqual(shownToasts);
});
