import { formatMomentTime } from './formatMomentTime';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

jest.spyOn(Date, 'now').mockReturnValue(new Date(2026, 4, 10, 12).getTime());

test.each([
  [-5 * MINUTE, '1 minute ago'],
  [MINUTE / 2, '1 minute ago'],
  [59.9 * MINUTE, '59 minutes ago'],
  [HOUR, 'One hour ago'],
  [23.9 * HOUR, '23 hours ago'],
  [47 * HOUR, 'One day ago'],
  [71 * HOUR, 'Two days ago'],
  [72 * HOUR, '2026/05/07'],
])('shows a time %s ms ago as "%s"', (age, label) => {
  expect(formatMomentTime(Date.now() - age)).toBe(label);
});
