/*
 * Provides the background, halo and glow color for a gift code. The code is converted to a gift
 * type, which selects a pink, blue or gold theme from a table. The getters for the halo and the
 * glow color use the same lookup.
 */
import { getGiftType, type GiftType } from '@/ui/gifts';

interface GiftTheme {
  /** The image that fills the screen. `backgroundColor` is shown until the image has loaded. */
  background: number;
  backgroundColor: string;
  /** An image that rotates behind the gift. */
  halo?: number;
  glowColor: string;
}

const pinkTheme: GiftTheme = {
  background: require('../../../assets/economy/opening/pink-gift-bg.webp') as number,
  backgroundColor: '#F07FA2',
  glowColor: '#FFA1BA',
};
const blue: GiftTheme = {
  background: require('../../../assets/economy/opening/blue-gift-bg.webp') as number,
  backgroundColor: '#2F6FCB',
  glowColor: '#0d99ff',
};
const gold: GiftTheme = {
  background: require('../../../assets/economy/opening/gold-gift-bg.webp') as number,
  backgroundColor: '#DDA752',
  halo: require('../../../assets/economy/opening/gold-halo.png') as number,
  glowColor: '#efdab9',
};

/**
 * Gifts of one color share the same object. The heart needs a copy, because adding the halo to
 * `pinkTheme` itself would also give it to the other pink gifts.
 */
const GIFT_THEMES: Record<GiftType, GiftTheme> = {
  heart: { ...pinkTheme, halo: require('../../../assets/economy/opening/pink-halo.png') as number },
  chocolate: pinkTheme,
  car: pinkTheme,
  'property-certificate': pinkTheme,
  ring: blue,
  crown: blue,
  champagne: gold,
  bouquet: gold,
  mooncake: gold,
};

export const getGiftTheme = (code: string): GiftTheme => GIFT_THEMES[getGiftType(code)];

/**
 * Undefined for blue gifts, and for pink gifts other than the heart.
 */
export const getGiftHaloSource = (code: string): number | undefined => getGiftTheme(code).halo;
export const getGiftThemeColor = (code: string): string => getGiftTheme(code).glowColor;
