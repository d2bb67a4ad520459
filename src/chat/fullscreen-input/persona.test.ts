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
    { isApproved: true, text: 'I am  and  abc' },
  ],
  [
    'a refusal without named words refuses the text',
    { isApproved: false, hint: [] },
    true,
    { isApproved: false, text: 'I am bad and a.c abc' },
  ],
  [
    'the content review refuses the text',
    { isApproved: false, hint: ['bad'] },
    false,
    { isApproved: false, text: 'I am  and a.c abc' },
  ],
])('%s', async (_, checkResult, isReviewApproved, expected) => {
  check.mockResolvedValue(checkResult);
  review.mockResolvedValue({ isApproved: isReviewApproved, rejectLabels: [] });
  expect(await moderateUserPersona('I am bad and a.c abc')).toEqual(expected);
  expect(toast.error).toHaveBeenCalledTimes(expected.isApproved ? 0 : 1);
});

test('a failed check approves nothing, and a blank text needs no check', async () => {
  check.mockRejectedValue(new Error('offline'));
  expect(await moderateUserPersona('me')).toEqual({ isApproved: false, text: 'me' });
  expect(await moderateUserPersona(' \n')).toEqual({ isApproved: true, text: '' });
  expect(check).toHaveBeenCalledTimes(1);
});

test('an emptied persona is sent to the server', async () => {
  const put = jest.spyOn(apiClient, 'put').mockResolvedValue({ id: 'b1' });
  expect(await saveUserPersona('b1', '')).toMatchObject({ success: true });
  expect(put.mock.calls[0]?.slice(0, 2)).toEqual(['/v1/bot/b1', { userPersona: '' }]);
});
