import '@/core/i18n';
import { formatMonthDayDisplay, getZodiacSign } from '.';

test.each([
  ['06-15', 'en', 'Jun 15'],
  ['06-15', 'ind', '15 Jun'],
  ['08-05', 'ind', '5 Agt'],
  ['06-15', 'ko', '6월 15일'],
  ['1999-06-15', 'zh-TW', '6月15日'],
  ['02-29', 'ja', '2月29日'],
  ['soon', 'en', 'soon'],
  [undefined, 'en', ''],
])('formats the birthday %s for the language "%s" as %s', (birthday, language, text) => {
  expect(formatMonthDayDisplay(birthday, language)).toBe(text);
});

test.each([
  ['12-21', '射手座'],
  ['12-22', '摩羯座'],
  ['01-19', '摩羯座'],
  ['01-20', '水瓶座'],
  ['02-29', '双鱼座'],
  ['03-21', '白羊座'],
  ['', null],
  ['soon', null],
])('the zodiac sign of %s is %s', (birthday, sign) => {
  expect(getZodiacSign(birthday)).toBe(sign);
});
