import { apiClient } from '@/core/api';
import { checkText, reviewContent } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { moderateUserPersona, saveUserPersona } from './persona';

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
    'sensitive words that moderation names are removed',
    { isApproved: false, hint: ['bad', 'a.c'] },
    true,
    'I am  and  abc',
  ],
  ['a refusal without named words refuses the text', { isApproved: false, hint: [] }, true, null],
  ['the content review refuses the text', { isApproved: true, hint: [] }, false, null],
])('%s', async (_, checkResult, isReviewApproved, approvedText) => {
  check.mockResolvedValue(checkResult);
  review.mockResolvedValue({ isApproved: isReviewApproved, rejectLabels: [] });
  const onTextCleaned = jest.fn();
  expect(await moderateUserPersona('I am bad and a.c abc', onTextCleaned)).toBe(approvedText);
  expect(onTextCleaned.mock.calls).toEqual(approvedText ? [[approvedText]] : []);
  expect(toast.error).toHaveBeenCalledTimes(approvedText ? 0 : 1);
});

test('a failed check approves nothing, and a blank text needs no check', async () => {
  check.mockRejectedValue(new Error('offline'));
  expect(await moderateUserPersona('me', jest.fn())).toBeNull();
  expect(await moderateUserPersona(' \n', jest.fn())).toBe('');
  expect(check).toHaveBeenCalledTimes(1);
});

test('an emptied persona is sent to the server', async () => {
  const put = jest.spyOn(apiClient, 'put').mockResolvedValue({ id: 'b1' });
  expect(await saveUserPersona('b1', '')).toMatchObject({ success: true });
  expect(put.mock.calls[0]?.slice(0, 2)).toEqual(['/v1/bot/b1', { userPersona: '' }]);
});
