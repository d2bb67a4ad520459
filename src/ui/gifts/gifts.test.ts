import { i18n } from '@/core/i18n';
import {
  getGiftImageAsset,
  getGiftQuoteImageSource,
  getGiftType,
  getLocalizedGiftName,
  GIFT_IMAGE_ASSETS,
  localizeGiftExtraFields,
} from '.';

test.each([
  ['a product code', 'oath_ring', 'ring'],
  ['a number', 4, 'ring'],
  ['a number as a string', '4', 'ring'],
  ['a type', 'ring', 'ring'],
  ['an unknown code', 'moon_rocket', 'heart'],
  ['the name of an object property', 'constructor', 'heart'],
])('finds the gift type of %s', (_, code, type) => {
  expect(getGiftType(code)).toBe(type);
});

test("an unknown gift has the heart's image, and a warning is logged", () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  expect(getGiftImageAsset('moon_rocket', 'cabinet')).toBe(GIFT_IMAGE_ASSETS.heart.cabinet);
  expect(getGiftImageAsset('moon_rocket', 'search')).not.toBe(GIFT_IMAGE_ASSETS.heart.search);
  expect(warn).toHaveBeenCalledTimes(2);
  expect(warn.mock.calls[0]![0]).toBe(
    '[giftImageAssets] 未找到礼物类型 moon_rocket（解析为 moon_rocket）的分类 cabinet 图片资源',
  );
});

test('a quoted gift without a code shows an opened or a closed box', () => {
  expect(getGiftQuoteImageSource('', 'open')).not.toBe(getGiftQuoteImageSource('', 'send'));
  expect(getGiftQuoteImageSource(undefined)).toBe(getGiftQuoteImageSource(undefined, 'send'));
});

test('texts of known gifts are translated, others come from the shop', async () => {
  await i18n.changeLanguage('en');
  expect(getLocalizedGiftName('oath_ring', '誓约之戒')).toBe('Promise Ring');
  expect(getLocalizedGiftName('moon_rocket', '')).toBe('');
  const field = { key: 'coOwnerName', placeholder: '?', maxLength: 20 };
  expect(localizeGiftExtraFields('villa_property_certificate', [field])).toEqual([
    { ...field, placeholder: "Co-owner's name" },
  ]);
  expect(localizeGiftExtraFields('moon_rocket', [field, { key: 'name' }])).toEqual([
    field,
    { key: 'name', placeholder: undefined },
  ]);
});
