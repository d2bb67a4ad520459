import { getNextRewardPoints, toRewardDays } from './rewardDays';

const weekly = (completedCheckins: number | undefined, days: number[]) => ({
  completedCheckins,
  rewardDetails: days.map((day) => ({ days: day, basePoints: day * 10, bonusPoints: 1 })),
});

test.each([
  [weekly(undefined, [1, 2, 3]), 'next incompleted incompleted', 3, 11],
  [weekly(2, [3, 1, 2]), 'next completed completed', 3, 31],
  [weekly(3, [1, 2, 3]), 'completed completed completed', 3, undefined],
  [undefined, '', undefined, undefined],
])('the track of %j', (state, statuses, last, expected) => {
  const days = toRewardDays(state);
  expect(days.map(({ status }) => status).join(' ')).toBe(statuses);
  expect(days.find(({ isLast }) => isLast)?.day).toBe(last);
  expect(getNextRewardPoints(state)).toBe(expected);
});
