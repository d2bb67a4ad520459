import type { FeatureUseFrequency } from '@/model';
import { addDraft, getDraftPool } from './momentDrafts';

const HOUR = 60 * 60 * 1000;

beforeEach(() => {
  localStorage.clear();
  jest.useFakeTimers({ now: new Date(2026, 0, 5, 8) });
});
afterEach(() => jest.useRealTimers());

const add = (score: number, frequency?: FeatureUseFrequency) =>
  addDraft('role', `scored ${score}`, score, frequency)?.content;
const getScores = () => getDraftPool('role').drafts.map((draft) => draft.share_worthy);

it.each<[string, number[], FeatureUseFrequency, string | undefined, number[]]>([
  ['keeps a draft with a medium score', [6], 'sometimes', undefined, [6]],
  ['publishes a draft with a high score at once', [2, 7], 'sometimes', 'scored 7', []],
  ['publishes a medium one if the role posts often', [6], 'always', 'scored 6', []],
  ['publishes the best of a full pool', [3, 5, 2, 5, 3], 'sometimes', 'scored 5', []],
  [
    'removes the oldest of a full pool if no score is high enough',
    [3, 4, 2, 4, 3],
    'sometimes',
    undefined,
    [4, 2, 4, 3],
  ],
  ['ignores drafts of a role that never posts', [10], 'never', undefined, []],
])('%s', (_, scores, frequency, published, kept) => {
  expect(scores.map((score) => add(score, frequency)).at(-1)).toBe(published);
  expect(getScores()).toEqual(kept);
});

it('publishes no more than three drafts a day', () => {
  expect([10, 10, 10, 10].map((score) => add(score))).toEqual([
    ...Array(3).fill('scored 10'),
    undefined,
  ]);
  expect(getScores()).toEqual([10]);
});

it('removes only the oldest draft of a full pool, also on the next day', () => {
  jest.setSystemTime(new Date(2026, 0, 5, 22));
  [10, 10, 10, 3, 4, 2, 4, 3].forEach((score) => add(score));
  expect(getScores()).toEqual([3, 4, 2, 4, 3]);
  jest.setSystemTime(new Date(2026, 0, 6, 8));
  add(1);
  expect(getScores()).toEqual([4, 2, 4, 3, 1]);
});

it('removes a draft after twelve hours', () => {
  add(6);
  jest.advanceTimersByTime(12 * HOUR);
  add(5);
  expect(getScores()).toEqual([5]);
});
