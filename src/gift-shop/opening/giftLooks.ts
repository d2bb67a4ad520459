import { getGiftType, type GiftType } from '@/ui/gifts';

interface GiftLook {
  /** An image that fills the screen. Until it has loaded, the color `backgroundColor` is shown. */
  background: number;
  backgroundColor: string;
  /** An image that rotates behind the gift. */
  halo?: number;
  /** The color of everything that glows. */
  glow: string;
}

const pink: GiftLook = {
  background: require('../../../assets/economy/opening/pink-gift-bg.webp') as number,
  backgroundColor: '#F07FA2',
  glow: '#FFA1BA',
};
const blue: GiftLook = {
  background: require('../../../assets/economy/opening/blue-gift-bg.webp') as number,
  backgroundColor: '#2F6FCB',
  glow: '#0d99ff',
};
const gold: GiftLook = {
  background: require('../../../assets/economy/opening/gold-gift-bg.webp') as number,
  backgroundColor: '#DDA752',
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
