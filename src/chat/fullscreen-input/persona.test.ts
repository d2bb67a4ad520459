import { apiClient } from '@/core/api';
import { checkText, reviewContent } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { checkPersona } from './checkPersona';
import { savePersona } from './savePersona';

jest.mock('@/core/moderation', () => ({ checkText: jest.fn(), reviewContent: jest.fn() }));

const check = jest.mocked(checkText);
const review = jest.mocked(reviewContent);

beforeEach(() => {
  jest.clearAllMocks();
  check.mockResolvedValue({ isApproved: true, hint: [] });
  review.mockResolvedValue({ isApproved: true, rejectLabels: [] });
});

test.each([
  [
    'named words are taken out',
    { isApproved: false, hint: ['bad', 'a.c'] },
    true,
    'I am  and  abc',
  ],
  ['unnamed ones refuse the text', { isApproved: false, hint: [] }, true, null],
  ['the review refuses it', { isApproved: true, hint: [] }, false, null],
])('%s', async (_, answer, isReviewed, kept) => {
  check.mockResolvedValue(answer);
  review.mockResolvedValue({ isApproved: isReviewed, rejectLabels: [] });
  const onClean = jest.fn();
  expect(await checkPersona('I am bad and a.c abc', onClean)).toBe(kept);
  expect(onClean.mock.calls).toEqual(kept ? [[kept]] : []);
  expect(toast.error).toHaveBeenCalledTimes(kept ? 0 : 1);
});

test('a failed check keeps nothing, and a blank text needs none', async () => {
  check.mockRejectedValue(new Error('offline'));
  expect(await checkPersona('me', jest.fn())).toBeNull();
  expect(await checkPersona(' \n', jest.fn())).toBe('');
  expect(check).toHaveBeenCalledTimes(1);
});

test('the server hears of an emptied text too', async () => {
  const put = jest.spyOn(apiClient, 'put').mockResolvedValue({ id: 'b1' });
  expect(await savePersona('b1', '')).toMatchObject({ success: true });
  expect(put.mock.calls[0]?.slice(0, 2)).toEqual(['/v1/bot/b1', { userPersona: '' }]);
});
