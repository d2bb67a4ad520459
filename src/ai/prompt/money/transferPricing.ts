import { lines } from '../lines';
import { getCurrencySymbol, getDeviceCurrency } from './currency';

const CURRENCY_NAMES: Readonly<Record<string, string>> = {
  CNY: '人民币',
  HKD: '港币',
  TWD: '新台币',
};

/**
 * Typical local prices. Without these examples, models use amounts that are only typical for
 * renminbi.
 */
const PRICE_EXAMPLES_BY_CURRENCY: Readonly<Record<string, string>> = {
  HKD: '普通外卖约 HK$80-200，节日双人餐厅约 HK$500-1,500',
  TWD: '普通外卖约 NT$180-450，节日双人餐厅约 NT$1,500-4,500',
};

/** Builds the part of a prompt that explains the currency and the price level of transfers. */
export function buildTransferPricingContext(currency = getDeviceCurrency()): string {
  const priceExamples = PRICE_EXAMPLES_BY_CURRENCY[currency];
  return lines(
    '### 转账币种与当地物价',
    `- 本轮 transfer.amount 使用${CURRENCY_NAMES[currency] ?? currency}（${currency}，${getCurrencySymbol(currency)}）的主单位，不是分。`,
    currency === 'CNY'
      ? '- 涉及外卖、餐厅、礼物或其他商品时，金额必须足够支付真实价格，不要机械地套用 50、200 等固定数字。'
      : '- 涉及外卖、餐厅、礼物或其他商品时，金额必须足够支付当地的真实价格，不要照搬人民币的数字大小。',
    priceExamples &&
      `- 当地物价参考：${priceExamples}。请按情境和角色的消费能力调整，这些数字不是上限。`,
    '- 520、1314 等象征性金额只用于单纯表达心意；明确要为商品或服务付钱时，以当地物价为准。',
  );
}
