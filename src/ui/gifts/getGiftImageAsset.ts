import { Image } from 'react-native';
import { logger } from '@/core/diagnostics';
import { GIFT_IMAGE_ASSETS, type GiftImageKind } from './giftImages';
import { isGiftType, resolveGiftCode } from './giftTypes';

const unopenedIcon: number = require('../../../assets/images/gifts/unopened-search.png');

/** A gift's picture; a gift without one of its own gets the heart's, or the unopened icon. */
export function getGiftImageAsset(code: string | number, kind: GiftImageKind): number {
  const type = resolveGiftCode(code);
  if (isGiftType(type)) return GIFT_IMAGE_ASSETS[type][kind];
  logger.warning(
    `[giftImageAssets] 未找到礼物类型 ${code}（解析为 ${type}）的分类 ${kind} 图片资源`,
  );
  return kind === 'search' ? unopenedIcon : GIFT_IMAGE_ASSETS.heart[kind];
}

interface GiftQuoteImageSource {
  uri: string;
  width: number;
  height: number;
}

/** The bundler gives phones a number for a picture, and browsers its source itself. */
const resolveImage = (image: number | GiftQuoteImageSource): GiftQuoteImageSource =>
  typeof image === 'number' ? Image.resolveAssetSource(image) : image;

const cards = {
  send: resolveImage(require('../../../assets/images/gift-message.png')),
  open: resolveImage(require('../../../assets/images/gift-message-opened.png')),
};

/** The picture in a quoted gift; without a code the closed or the opened box. */
export const getGiftQuoteImageSource = (
  code: string | undefined,
  giftAction?: 'send' | 'open',
): GiftQuoteImageSource =>
  code
    ? resolveImage(getGiftImageAsset(code, 'message'))
    : cards[giftAction === 'open' ? 'open' : 'send'];
