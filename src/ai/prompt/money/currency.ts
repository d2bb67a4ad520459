import { getLocales } from 'expo-localization';

export const CURRENCY_SYMBOLS: Readonly<Record<string, string>> = {
  AED: 'د.إ',
  AUD: 'A$',
  BRL: 'R$',
  CAD: 'CA$',
  CHF: 'CHF',
  CLP: 'CL$',
  CNY: '¥',
  DKK: 'kr',
  EUR: '€',
  GBP: '£',
  HKD: 'HK$',
  HUF: 'Ft',
  IDR: 'Rp',
  JPY: '¥',
  KES: 'KSh',
  KRW: '₩',
  KZT: '₸',
  MXN: 'MX$',
  MYR: 'RM',
  NOK: 'kr',
  NZD: 'NZ$',
  PHP: '₱',
  RON: 'lei',
  RUB: '₽',
  SAR: '﷼',
  SEK: 'kr',
  SGD: 'S$',
  THB: '฿',
  TRY: '₺',
  TWD: 'NT$',
  USD: '$',
  VND: '₫',
};

const EURO_REGIONS = 'AT BE CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK'.split(' ');
const DEFAULT_CURRENCY = 'CNY';

/**
 * Returns the last part of a locale identifier that can be a region code, such as "TW" in
 * "zh-Hant-TW".
 */
const findRegionCode = (identifier: string): string | undefined =>
  identifier
    .split(/[-_]/)
    .findLast((part) => /^[a-z]{2}$/i.test(part))
    ?.toUpperCase();

function getDeviceRegion(): string | undefined {
  try {
    const locales = getLocales();
    const identifiers = [
      locales[0]?.regionCode,
      ...locales.map(({ languageTag }) => languageTag),
      new Intl.DateTimeFormat().resolvedOptions().locale,
    ];
    return identifiers.map((identifier) => findRegionCode(identifier ?? '')).find(Boolean);
  } catch {
    return undefined;
  }
}

export function getDeviceCurrency(): string {
  const region = getDeviceRegion();
  if (!region) return DEFAULT_CURRENCY;
  if (EURO_REGIONS.includes(region)) return 'EUR';
  // Find the currency by the code of the country. Most currency codes begin with this code, such as
  // "JPY" with "JP" for Japan.
  const currency = Object.keys(CURRENCY_SYMBOLS).find((code) => code.startsWith(region));
  return currency ?? DEFAULT_CURRENCY;
}

export const getCurrencySymbol = (currency: string): string =>
  CURRENCY_SYMBOLS[currency.toUpperCase()] ?? currency;

/** Formats an amount in cents for a prompt, such as "¥12.34（CNY）". */
export const formatTransferAmountForPrompt = (
  cents: number,
  currency = getDeviceCurrency(),
): string => `${getCurrencySymbol(currency)}${(cents / 100).toFixed(2)}（${currency}）`;
