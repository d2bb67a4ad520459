const GIFT_TYPES = [
  'heart',
  'chocolate',
  'car',
  'ring',
  'champagne',
  'crown',
  'bouquet',
  'property-certificate',
  'mooncake',
] as const;

export type GiftType = (typeof GIFT_TYPES)[number];

export const GIFT_CODE_TO_TYPE: Readonly<Record<string, GiftType>> = {
  mooncake: 'mooncake',
  love_heart: 'heart',
  liquor_chocolate: 'chocolate',
  oath_ring: 'ring',
  villa_property_certificate: 'property-certificate',
  hope_bouquet: 'bouquet',
  bubble_champagne: 'champagne',
  cool_sports_car: 'car',
  eternal_crown: 'crown',
};

/** Ids by which older messages refer to gifts. */
export const GIFT_ID_TO_TYPE: Readonly<Record<string, GiftType>> = {
  1: 'heart',
  2: 'chocolate',
  3: 'car',
  4: 'ring',
  5: 'champagne',
  6: 'crown',
  7: 'bouquet',
  8: 'property-certificate',
  9: 'mooncake',
};

export const isGiftType = (value: string | number): value is GiftType =>
  (GIFT_TYPES as readonly (string | number)[]).includes(value);

/**
 * Returns the type of a gift for its product code, or for the id that older messages contain.
 * Returns unknown values unchanged.
 */
export const toGiftTypeIfKnown = (code: string | number): string | number =>
  GIFT_CODE_TO_TYPE[code] ?? GIFT_ID_TO_TYPE[code] ?? code;

/** Returns the type of a gift. A gift that this version does not know is shown as a heart. */
export function getGiftType(code: string | number): GiftType {
  const type = toGiftTypeIfKnown(code);
  return isGiftType(type) ? type : 'heart';
}
