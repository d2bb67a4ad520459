import { i18n } from '@/core/i18n';
import { formatNumber } from '@/core/i18n/formats';
import {
  getGiftImageAsset,
  getLocalizedGiftDescription,
  getLocalizedGiftName,
  GIFT_CODE_TO_TYPE,
  localizeGiftExtraFields,
} from '@/ui/gifts';
import type { GiftItem, GiftProduct } from './records';

export const getGiftImageSources = (giftType: string) => ({
  list: getGiftImageAsset(giftType, 'list'),
  detail: getGiftImageAsset(giftType, 'detail'),
  message: getGiftImageAsset(giftType, 'message'),
});

export function toGiftItem(product: GiftProduct): GiftItem {
  const { id, code, price, purchasableQuantity } = product;
  const { list, detail } = getGiftImageSources(GIFT_CODE_TO_TYPE[code] ?? code);
  return {
    id,
    code,
    price,
    name: getLocalizedGiftName(code, product.name),
    description: getLocalizedGiftDescription(code, product.description),
    image: list,
    detailImage: detail,
    sold: i18n.t('已售 {{count}}', {
      count: product.sold,
      replace: { count: formatNumber(product.sold, i18n.language) },
    }),
    weeklyLimit: typeof purchasableQuantity === 'number' ? purchasableQuantity : Infinity,
    extraFields: localizeGiftExtraFields(code, product.extraFields),
  };
}
