import { getGiftType, type GiftType } from '@/ui/gifts';

interface GiftLook {
  /** Fills the screen, and its own middle colour until it has loaded. */
  background: number;
  ground: string;
  /** Turns behind the gift. */
  halo?: number;
  /** Of everything that glows. */
  glow: string;
}

const pink: GiftLook = {
  background: require('../../../assets/economy/opening/pink-gift-bg.webp') as number,
  ground: '#F07FA2',
  glow: '#FFA1BA',
};
const blue: GiftLook = {
  background: require('../../../assets/economy/opening/blue-gift-bg.webp') as number,
  ground: '#2F6FCB',
  glow: '#0d99ff',
};
const gold: GiftLook = {
  background: require('../../../assets/economy/opening/gold-gift-bg.webp') as number,
  ground: '#DDA752',
  halo: require('../../../assets/economy/opening/gold-halo.png') as number,
  glow: '#efdab9',
};

const LOOKS: Record<GiftType, GiftLook> = {
  heart: { ...pink, halo: require('../../../assets/economy/opening/pink-halo.png') as number },
  chocolate: pink,
  car: pink,
  'property-certificate': pink,
  ring: blue,
  crown: blue,
  champagne: gold,
  bouquet: gold,
  mooncake: gold,
};

export const getGiftLook = (code: string): GiftLook => LOOKS[getGiftType(code)];

export const getGiftHaloSource = (code: string): number | undefined => getGiftLook(code).halo;
export const getGiftThemeColor = (code: string): string => getGiftLook(code).glow;
