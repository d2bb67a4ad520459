import { formatListTimestamp } from './formatListTimestamp';

const at = (text: string) => new Date(text).getTime();
const now = at('2024-03-10T12:00:00');

test.each([
  ['2024-03-10T08:05:00', '08:05'],
  ['2024-03-10T23:59:00', '23:59'],
  ['2024-03-09T23:59:00', '<昨天>'],
  ['2024-03-05T00:00:00', '<星期二>'],
  ['2024-03-04T12:00:00', '<星期一>'],
  ['2024-03-03T23:59:00', '03-03'],
  ['2023-12-31T12:00:00', '2023-12-31'],
  ['2024-03-11T00:00:00', '03-11'],
])('formats %s as %s', (time, text) => {
  expect(formatListTimestamp(at(time), (key) => `<${key}>`, now)).toBe(text);
});
