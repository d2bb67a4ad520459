/*
 * Chooses the animation for a gift by looking up its type in a table that must cover every
 * `GiftType`; without a gift type, the result is a meteor shower.
 */
import { getGiftType, type GiftType } from '@/ui/gifts';

export type EffectType = 'particles' | 'meteor-shower' | 'heart-bubbles';

const EFFECT_TYPES_BY_GIFT_TYPE: Record<GiftType, EffectType> = {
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
  giftType ? EFFECT_TYPES_BY_GIFT_TYPE[getGiftType(giftType)] : 'meteor-shower';
