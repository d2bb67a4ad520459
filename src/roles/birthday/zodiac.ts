import { parseMonthDay } from './monthDay';

/** The signs of the zodiac, as translation keys. */
export const ZODIAC_SIGNS = [
  '白羊座',
  '金牛座',
  '双子座',
  '巨蟹座',
  '狮子座',
  '处女座',
  '天秤座',
  '天蝎座',
  '射手座',
  '摩羯座',
  '水瓶座',
  '双鱼座',
] as const;

export type ZodiacSign = (typeof ZODIAC_SIGNS)[number];

/**
 * The last day of each sign as month × 100 + day. Capricorn appears twice, because it spans the new
 * year.
 */
const LAST_DAYS_OF_SIGNS: [day: number, sign: ZodiacSign][] = [
  [119, '摩羯座'],
  [218, '水瓶座'],
  [320, '双鱼座'],
  [419, '白羊座'],
  [520, '金牛座'],
  [621, '双子座'],
  [722, '巨蟹座'],
  [822, '狮子座'],
  [922, '处女座'],
  [1023, '天秤座'],
  [1122, '天蝎座'],
  [1221, '射手座'],
  [1231, '摩羯座'],
];

export function getZodiacSign(value?: string | null): ZodiacSign | null {
  const date = parseMonthDay(value);
  if (!date) return null;
  const monthAndDay = (date.getMonth() + 1) * 100 + date.getDate();
  return LAST_DAYS_OF_SIGNS.find(([lastDay]) => monthAndDay <= lastDay)?.[1] ?? null;
}
