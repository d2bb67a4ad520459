export { formatMonthDayDisplay, getMonthNames, toMonthDayParseValue } from './monthDay';
export { getZodiacSign, ZODIAC_SIGNS, type ZodiacSign } from './zodiac';
