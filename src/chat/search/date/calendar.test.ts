import { buildChatCalendarMonths } from '../content/buildChatCalendarMonths';
import { formatFullDate, getMonthName, getWeekdayNames } from './calendarNames';
import { getMonthLayouts, getScrollOffsetForDate } from './calendarLayout';

jest.mock('@/ui/theme/textScale', () => ({ getTextScale: () => 1 }));

const NOW = +new Date(2024, 5, 10, 15);
const target = (dateKey: string) => ({
  dateKey,
  messageId: `first of ${dateKey}`,
  timestamp: +new Date(`${dateKey}T12:00`),
});

test('the months run from the first message until today', () => {
  const months = buildChatCalendarMonths([target('2024-05-15')], NOW);
  const [may, june] = months.map(({ days }) => days);
  expect(months.map(({ key }) => key)).toEqual(['2024-05', '2024-06']);
  expect([may!.length, may!.findIndex(Boolean), may!.filter(Boolean).length]).toEqual([35, 3, 31]);
  expect([june!.length, june!.findIndex(Boolean), june!.filter(Boolean).length]).toEqual([
    21, 6, 10,
  ]);
  const spoken = months.flatMap(({ days }) => days).filter((day) => day?.messageId);
  expect(spoken).toEqual([{ dateKey: '2024-05-15', day: 15, messageId: 'first of 2024-05-15' }]);

  expect(getMonthLayouts(months)).toEqual([
    { offset: 0, length: 310 },
    { offset: 310, length: 202 },
  ]);
  expect(getScrollOffsetForDate(months, '2024-05-15')).toBe(2 * 54);
  expect(getScrollOffsetForDate(months, '2024-06-02')).toBe(310 + 54);
  expect(getScrollOffsetForDate(months, '2024-06-11')).toBeUndefined();
});

test.each([
  ['a chat without messages has only the current month', [], '2024-06'],
  ['the months can span two years', [target('2023-12-31')], '2023-12 2024-01 2024-02'],
  ['a message may be in the future', [target('2024-07-01')], '2024-07'],
])('%s', (_, targets, keys) => {
  const months = buildChatCalendarMonths(targets, NOW).map(({ key }) => key);
  expect(months.slice(0, 3).join(' ')).toBe(keys);
});

test("names of months and days are in the app's language", () => {
  expect(getWeekdayNames('en').join('')).toBe('SMTWTFS');
  expect(getWeekdayNames('ja').join('')).toBe('日月火水木金土');
  expect(getMonthName(+new Date(2024, 4, 1), NOW, 'ind')).toBe('Mei');
  expect(getMonthName(+new Date(2023, 4, 1), NOW, 'en')).toBe('May 2023');
  expect(formatFullDate('2024-05-15', 'en')).toBe('Wednesday, May 15, 2024');
});
