import { getGiftType, type GiftType } from '@/ui/gifts';

export type EffectType = 'particles' | 'meteor-shower' | 'heart-bubbles';

const EFFECTS: Record<GiftType, EffectType> = {
  heart: 'particles',
  champagne: 'particles',
  bouquet: 'particles',
  mooncake: 'particles',
  crown: 'meteor-shower',
  ring: 'meteor-shower',
  chocolate: 'heart-bubbles',
  car: 'heart-bubbles',
  'property-certificate': 'heart-bubbles',
};

export const getEffectTypeByGiftType = (giftType?: string): EffectType =>
  giftType ? EFFECTS[getGiftType(giftType)] : 'meteor-shower';
