import { chooseSocialPostRewardTexts } from './chooseSocialPostRewardTexts';
import type { IncentiveActivity, SocialPostRewardTextsByLanguage } from './builtInActivity';

beforeAll(() => jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

const activity: IncentiveActivity = {
  show: true,
  startTime: '2026-05-01 08:00:00',
  endTime: '2026-05-02 08:00:00',
  title: ' Spring ',
  content: 'Post a flower',
  btnText: ' ',
  trackId: '',
  btnLink: 'https://elsewhere.example',
};

const getTitleAt = (time: Date, changes: Partial<IncentiveActivity> = {}) => {
  jest.setSystemTime(time);
  const configured = { en: { ...activity, ...changes } } as SocialPostRewardTextsByLanguage;
  return chooseSocialPostRewardTexts(configured, 'en', '#ff9cbe').title;
};

test('configured texts are shown from their start to their end time', () => {
  const builtIn = chooseSocialPostRewardTexts(undefined, 'en', '#ff9cbe').title;
  expect([
    getTitleAt(new Date(2026, 4, 1, 7, 59, 59)),
    getTitleAt(new Date(2026, 4, 1, 8)),
    getTitleAt(new Date(2026, 4, 2, 8)),
    getTitleAt(new Date(2026, 4, 2, 8, 0, 1)),
    getTitleAt(new Date(2026, 4, 1, 9), { startTime: '2026-5-01 08:00:00' }),
    getTitleAt(new Date(2026, 4, 1, 9), { show: false }),
  ]).toEqual([builtIn, 'Spring', 'Spring', builtIn, builtIn, builtIn]);
});

test('built-in texts replace blank ones, and the link is always built in', () => {
  jest.setSystemTime(new Date(2026, 4, 1, 9));
  const builtIn = chooseSocialPostRewardTexts(undefined, 'en', '#ff9cbe');
  expect(
    chooseSocialPostRewardTexts(
      { en: activity } as SocialPostRewardTextsByLanguage,
      'en',
      '#ff9cbe',
    ),
  ).toEqual({
    ...builtIn,
    title: 'Spring',
    content: 'Post a flower',
  });
});
