export { getGiftImageAsset, getGiftQuoteImageSource } from './getGiftImageAsset';
export { GIFT_IMAGE_ASSETS, GIFT_IMAGE_RATIOS } from './giftImages';
export {
  getLocalizedGiftDescription,
  getLocalizedGiftName,
  localizeGiftExtraFields,
} from './giftTexts';
export { getGiftType, GIFT_CODE_TO_TYPE, GIFT_ID_TO_TYPE, type GiftType } from './giftTypes';
