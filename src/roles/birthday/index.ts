export { formatMonthDayDisplay, getMonthNameLocale, toMonthDayParseValue } from './monthDay';
export { getZodiacSign, ZODIAC_SIGNS, type ZodiacSign } from './zodiac';
