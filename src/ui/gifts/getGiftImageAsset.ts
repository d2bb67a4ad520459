import { Image } from 'react-native';
import { logger } from '@/core/diagnostics';
import { GIFT_IMAGE_ASSETS, type GiftImageKind } from './giftImages';
import { isGiftType, toGiftTypeIfKnown } from './giftTypes';

const unopenedGiftImage: number = require('../../../assets/images/gifts/unopened-search.png');

/**
 * Returns the image of a gift. For an unknown gift, returns an unopened box in search results, and
 * the heart everywhere else.
 */
export function getGiftImageAsset(code: string | number, kind: GiftImageKind): number {
  const type = toGiftTypeIfKnown(code);
  if (isGiftType(type)) return GIFT_IMAGE_ASSETS[type][kind];
  logger.warning(
    `[giftImageAssets] 未找到礼物类型 ${code}（解析为 ${type}）的分类 ${kind} 图片资源`,
  );
  return kind === 'search' ? unopenedGiftImage : GIFT_IMAGE_ASSETS.heart[kind];
}

interface SizedImageSource {
  uri: string;
  width: number;
  height: number;
}

/**
 * On phones, `require` of an image returns a number. In browsers, it returns an object with the
 * URL.
 */
const toImageSource = (image: number | SizedImageSource): SizedImageSource =>
  typeof image === 'number' ? Image.resolveAssetSource(image) : image;

const GIFT_BOX_IMAGES = {
  send: toImageSource(require('../../../assets/images/gift-message.png')),
  open: toImageSource(require('../../../assets/images/gift-message-opened.png')),
};

/**
 * Returns the image for a quoted gift message. Without a gift code, returns an opened or a closed
 * box.
 */
export const getGiftQuoteImageSource = (
  code: string | undefined,
  giftAction?: 'send' | 'open',
): SizedImageSource =>
  code
    ? toImageSource(getGiftImageAsset(code, 'message'))
    : GIFT_BOX_IMAGES[giftAction === 'open' ? 'open' : 'send'];
