import type { GiftType } from './giftTypes';

/**
 * Where the image is shown: shop list, shop details, chat message, opening animation, gift cabinet,
 * search results.
 */
export type GiftImageKind = 'list' | 'detail' | 'message' | 'open' | 'cabinet' | 'search';

/**
 * The width of a gift's image divided by its height. The kinds `open` and `search` are missing,
 * because their images are shown in other sizes.
 */
export const GIFT_IMAGE_RATIOS = {
  list: 39 / 35,
  detail: 98 / 75,
  message: 212 / 125,
  cabinet: 39 / 35,
};

export const GIFT_IMAGE_ASSETS: Readonly<Record<GiftType, Record<GiftImageKind, number>>> = {
  heart: {
    list: require('../../../assets/images/gifts/heart-list.png'),
    detail: require('../../../assets/images/gifts/heart-detail.png'),
    message: require('../../../assets/images/gifts/heart-message.png'),
    open: require('../../../assets/images/gifts/heart-open.png'),
    cabinet: require('../../../assets/images/gifts/heart-cabinet.png'),
    search: require('../../../assets/images/gifts/heart-search.png'),
  },
  chocolate: {
    list: require('../../../assets/images/gifts/chocolate-list.png'),
    detail: require('../../../assets/images/gifts/chocolate-detail.png'),
    message: require('../../../assets/images/gifts/chocolate-message.png'),
    open: require('../../../assets/images/gifts/chocolate-open.png'),
    cabinet: require('../../../assets/images/gifts/chocolate-cabinet.png'),
    search: require('../../../assets/images/gifts/chocolate-search.png'),
  },
  car: {
    list: require('../../../assets/images/gifts/car-list.png'),
    detail: require('../../../assets/images/gifts/car-detail.png'),
    message: require('../../../assets/images/gifts/car-message.png'),
    open: require('../../../assets/images/gifts/car-open.png'),
    cabinet: require('../../../assets/images/gifts/car-cabinet.png'),
    search: require('../../../assets/images/gifts/car-search.png'),
  },
  ring: {
    list: require('../../../assets/images/gifts/diamond-list.png'),
    detail: require('../../../assets/images/gifts/diamond-detail.png'),
    message: require('../../../assets/images/gifts/diamond-message.png'),
    open: require('../../../assets/images/gifts/diamond-open.png'),
    cabinet: require('../../../assets/images/gifts/diamond-cabinet.png'),
    search: require('../../../assets/images/gifts/diamond-search.png'),
  },
  champagne: {
    list: require('../../../assets/images/gifts/champagne-list.png'),
    detail: require('../../../assets/images/gifts/champagne-detail.png'),
    message: require('../../../assets/images/gifts/champagne-message.png'),
    open: require('../../../assets/images/gifts/champagne-open.png'),
    cabinet: require('../../../assets/images/gifts/champagne-cabinet.png'),
    search: require('../../../assets/images/gifts/champagne-search.png'),
  },
  crown: {
    list: require('../../../assets/images/gifts/crown-list.png'),
    detail: require('../../../assets/images/gifts/crown-detail.png'),
    message: require('../../../assets/images/gifts/crown-message.png'),
    open: require('../../../assets/images/gifts/crown-open.png'),
    cabinet: require('../../../assets/images/gifts/crown-cabinet.png'),
    search: require('../../../assets/images/gifts/crown-search.png'),
  },
  bouquet: {
    list: require('../../../assets/images/gifts/bouquet-list.png'),
    detail: require('../../../assets/images/gifts/bouquet-detail.png'),
    message: require('../../../assets/images/gifts/bouquet-message.png'),
    open: require('../../../assets/images/gifts/bouquet-open.png'),
    cabinet: require('../../../assets/images/gifts/bouquet-cabinet.png'),
    search: require('../../../assets/images/gifts/bouquet-search.png'),
  },
  'property-certificate': {
    list: require('../../../assets/images/gifts/property-certificate-list.png'),
    detail: require('../../../assets/images/gifts/property-certificate-detail.png'),
    message: require('../../../assets/images/gifts/property-certificate-message.png'),
    open: require('../../../assets/images/gifts/property-certificate-open.png'),
    cabinet: require('../../../assets/images/gifts/property-certificate-cabinet.png'),
    search: require('../../../assets/images/gifts/property-certificate-search.png'),
  },
  mooncake: {
    list: require('../../../assets/images/gifts/mooncake-list.png'),
    detail: require('../../../assets/images/gifts/mooncake-detail.png'),
    message: require('../../../assets/images/gifts/mooncake-message.png'),
    open: require('../../../assets/images/gifts/mooncake-open.png'),
    cabinet: require('../../../assets/images/gifts/mooncake-cabinet.png'),
    search: require('../../../assets/images/gifts/mooncake-search.png'),
  },
};
