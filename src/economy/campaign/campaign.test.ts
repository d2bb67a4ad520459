import { AxiosError } from 'axios';
import { apiClient } from '@/core/api';
import type { LimitedCheckinCampaign } from '@/core/campaigns';
import {
  getCheckinErrorToast,
  isCheckinApiToastHidden,
  isCheckinEndedError,
} from './checkinFailure';
import { midAutumnProgressPercent } from './midAutumnProgressPercent';
import { getCampaignCardContent } from './getCampaignCardContent';
import { getPirraAmount, getUnlockedBubbleStyleId } from './rewards';
import { sendCampaignCheckIn } from './sendCampaignCheckIn';

const createFailure = (status: number, data: unknown, message = 'Request failed') =>
  Object.assign(new Error(message), { response: { status, data } });

test.each<[unknown, boolean, string | undefined, boolean]>([
  ['活动已结束', true, undefined, false],
  [
    createFailure(400, { message: 'User.NotInParticipation.3' }),
    true,
    'User.NotInParticipation.3',
    true,
  ],
  [createFailure(400, { message: 'It has ENDED ' }), true, 'It has ENDED', true],
  [createFailure(429, { toast: ' ', message: ' Later ' }), false, 'Later', true],
  [createFailure(400, undefined), false, 'Request failed', true],
  [createFailure(500, { toast: 'Down' }), false, 'Down', false],
  [new Error('Network Error'), false, 'Network Error', false],
  [7, false, undefined, false],
])(
  'failure %#: campaign has ended: %s, text: "%s", the API client shows no toast: %s',
  (failure, isOver, words, isHidden) => {
    expect(isCheckinEndedError(failure)).toBe(isOver);
    expect(getCheckinErrorToast(failure)).toBe(words);
    expect(isCheckinApiToastHidden(failure)).toBe(isHidden);
  },
);

test.each([
  [1, 3, 20],
  [2, 3, 50],
  [5, 3, 100],
  [-1, 3, 0],
  [1.9, 3, 20],
  [1, 0, 100],
  [2, 4, 50],
  [3, 7, 43],
  [NaN, 3, 0],
])('the position of day %d of %d is %d percent', (day, total, percent) => {
  expect(midAutumnProgressPercent(day, total)).toBe(percent);
});

const reward = (day: number) => ({ day, claimed: false, items: [] });
const open = { participationStatus: 'AVAILABLE', canCheckin: true, checkedInToday: false } as const;

test.each<[Partial<LimitedCheckinCampaign>, string, boolean, boolean]>([
  [{}, '打卡', false, false],
  [{ canCheckin: false }, '今日已打卡', true, false],
  [{ checkedInToday: true }, '今日已打卡', true, true],
  [{ checkedInToday: true, participationStatus: 'ENDED' }, '活动已结束', true, true],
  [{ participationStatus: 'NOT_STARTED' }, '活动未开始', true, false],
  [{ completedDays: 5 }, '活动已经完成', true, true],
])('a campaign with %j has the button %s', (changes, buttonText, isDisabled, isDimmed) => {
  const campaign = { ...open, totalRewardDays: 3, rewards: [], ...changes };
  expect(getCampaignCardContent(campaign as unknown as LimitedCheckinCampaign)).toMatchObject({
    buttonText,
    isDisabled,
    isDimmed,
  });
});

test('days are sorted, and completed days count as claimed', () => {
  const state = getCampaignCardContent({
    ...open,
    checkinMode: 'accumulative',
    completedDays: 2,
    rewards: [4, 1, 2].map(reward),
  } as unknown as LimitedCheckinCampaign);
  expect(state.total).toBe(4);
  expect(state.rewards.map(({ day }) => day)).toEqual([1, 2, 4]);
  expect(state.rewards.map(state.isClaimed)).toEqual([true, true, false]);
});

test.each([
  ['was counted', true, [{ type: 'pirra', amount: 30 }]],
  ['was not counted, and yesterday another device has checked in', false, undefined],
])('after a lost response, a check-in succeeds only if it %s', async (_, checkedInToday, items) => {
  expectLogs('中秋打卡失败');
  jest.spyOn(apiClient, 'post').mockRejectedValue(new AxiosError('', 'ERR_NETWORK'));
  const rewards = [reward(1), { ...reward(2), items: [{ type: 'pirra', amount: 30 }] }];
  const campaign = { ...open, key: 'moon', completedDays: 2, checkedInToday, rewards };
  jest.spyOn(apiClient, 'get').mockResolvedValue({ items: [campaign] });
  const checkIn = sendCampaignCheckIn('moon', new AbortController().signal);
  expect(await checkIn.catch(() => undefined)).toEqual(items);
});

test('only the first Pirra item of a reward counts', () => {
  const pirra = (amount: number) => ({ type: 'pirra', amount });
  const bubble = { type: 'chat_bubble', itemId: 'moon' };
  expect(getPirraAmount([bubble, pirra(5), pirra(10)])).toBe(5);
  expect(getPirraAmount([pirra(0), pirra(10)])).toBeUndefined();
  expect(getUnlockedBubbleStyleId([pirra(5), { type: 'chat_bubble' }, bubble])).toBe('moon');
});
