/*
 * Checks the texts for past times and period ends, and the strict parser. Fake timers let each row
 * set its own present moment. The parser also builds the test's inputs, so a defect in it can fail
 * the label tests too.
 */
import { updateServerClockOffset } from '../api/serverTime';
import { formatTime } from './formatTime';
import { formatExpireAt, formatTimestamp, isStrictDateTime } from './timeLabels';

// Puts the count before the untranslated key, so a label such as "5{{count}}分钟前" shows both the
// chosen text and the number passed to it.
jest.mock('./i18n', () => ({
  i18n: { t: (key: string, values?: { count: number }) => `${values?.count ?? ''}${key}` },
}));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const MINUTE = 60_000;

// Each pair of rows surrounds a limit. An age of 4:59 minutes is cut to 4 and stays below 5, while
// exactly 5 minutes gets a count. A time in the future gives a negative age, which also falls
// below 5.
test.each([
  ['2026-06-10 12:00:00', '2026-06-10 12:30:00', '刚刚'],
  ['2026-06-10 12:00:00', '2026-06-10 11:55:01', '刚刚'],
  ['2026-06-10 12:00:00', '2026-06-10 11:55:00', '5{{count}}分钟前'],
  ['2026-06-10 12:00:00', '2026-06-10 11:00:01', '59{{count}}分钟前'],
  ['2026-06-10 12:00:00', '2026-06-10 11:00:00', '1{{count}}小时前'],
  ['2026-01-01 10:00:00', '2025-12-31 11:00:00', '23{{count}}小时前'],
  ['2026-01-01 10:00:00', '2025-12-31 09:00:00', '2025.12.31 09:00'],
  ['2026-01-05 10:00:00', '2026-01-02 10:00:00', '01.02 10:00'],
])('at %s, the time %s is shown as "%s"', (now, time, label) => {
  jest.setSystemTime(isStrictDateTime(now) as Date);
  expect(formatTimestamp(time)).toBe(label);
});

// The server is 180 minutes behind the device, so a time 190 minutes ago on the device is only 10
// minutes old.
test('relative times use the clock of the server', () => {
  const sentAt = Date.now();
  const headers = { 'x-server-time': String(sentAt - 180 * MINUTE) };
  updateServerClockOffset({ headers, config: { sentAt } } as never);
  expect(formatTimestamp(sentAt - 190 * MINUTE)).toBe('10{{count}}分钟前');
});

// Only hours and minutes decide what midnight is, so 00:00:30 still becomes 24:00 of the previous
// day. The 24:00 is added even if the pattern has no time.
test.each([
  [undefined, undefined, ''],
  ['', undefined, ''],
  [0, undefined, ''],
  ['2026-03-02 00:00:30', undefined, '2026.03.01 24:00'],
  ['2026-03-02 00:01:00', undefined, '2026.03.02 00:01'],
  ['2026-03-01 00:00:00', undefined, '2026.02.28 24:00'],
  ['2026-03-01 00:00:00', 'YYYY/MM/DD', '2026/02/28 24:00'],
])('an end at %s with the pattern %s is shown as "%s"', (time, pattern, label) => {
  expect(formatExpireAt(time, pattern)).toBe(label);
});

// February 30 has the right number of digits, but `Date` moves it to March 2, so formatting it
// again gives another text.
test('only a text in the exact format of the pattern is a time', () => {
  const texts = ['2026-02-30 10:00:00', '2026-2-03 10:00:00', '2026-02-03 10:00', ' ', ''];
  expect(texts.map((text) => isStrictDateTime(text))).toEqual(texts.map(() => false));
  const time = isStrictDateTime('2026-02-03 10:00:00');
  expect(time).toEqual(new Date(2026, 1, 3, 10));
  expect(isStrictDateTime('3.2.2026', 'D.M.YYYY')).toEqual(new Date(2026, 1, 3));
  expect(formatTime(Number(time) + MINUTE, 'YYYY年M月D日 HH:mm:ss')).toBe('2026年2月3日 10:01:00');
});
