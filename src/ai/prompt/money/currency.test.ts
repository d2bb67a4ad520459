import { getLocales } from 'expo-localization';
import { formatTransferAmountForPrompt, getDeviceCurrency } from './currency';
import { buildTransferPricingContext } from './transferPricing';

jest.mock('expo-localization', () => ({ getLocales: jest.fn(() => []) }));

const formatterLocale = jest.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions');

function setDevice(languageTag: string, regionCode: string | null = null) {
  jest.mocked(getLocales).mockReturnValue([{ languageTag, regionCode }] as never);
  formatterLocale.mockReturnValue({ locale: languageTag } as never);
}

it.each([
  ['zh_Hant_TW', null, 'TWD'],
  ['en-US', 'HK', 'HKD'],
  ['de-AT', null, 'EUR'],
  ['en-ZA', null, 'CNY'],
  ['ja', null, 'CNY'],
])('finds the currency of %s in region %s', (tag, region, currency) => {
  setDevice(tag, region);
  expect(getDeviceCurrency()).toBe(currency);
});

it('formats amounts with symbol and code', () => {
  setDevice('zh-CN');
  expect(formatTransferAmountForPrompt(1234)).toBe('¥12.34（CNY）');
  expect(formatTransferAmountForPrompt(5, 'ABC')).toBe('ABC0.05（ABC）');
});

it('includes local prices only if they are known', () => {
  expect(buildTransferPricingContext('HKD')).toContain('HK$500-1,500');
  expect(buildTransferPricingContext('HKD').split('\n')).toHaveLength(5);
  expect(buildTransferPricingContext('USD').split('\n')).toHaveLength(4);
});
