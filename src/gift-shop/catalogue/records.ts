/** An additional text that a gift needs. */
export interface GiftExtraField {
  key: string;
  placeholder: string;
  required: boolean;
  maxLength: number;
}

/** A gift as the server returns it. */
export interface GiftProduct {
  id: string;
  /** Determines the built-in texts and images of the gift. */
  code: string;
  name: string;
  description: string;
  /** The price of one unit, in Pirra. */
  price: number;
  sold: number;
  /** How many units the user can still buy this week. Missing if there is no limit. */
  purchasableQuantity?: number;
  extraFields?: GiftExtraField[];
}

/** A gift as the shop shows it. */
export interface GiftItem {
  id: string;
  code: string;
  name: string;
  description: string;
  price: number;
  image: number;
  detailImage: number;
  /** A translated text with the number of sold units. */
  sold: string;
  /** How many units the user can still buy this week. `Infinity` if there is no limit. */
  weeklyLimit: number;
  extraFields: GiftExtraField[];
}

export interface GiftCheckoutItem {
  productId: string;
  quantity: number;
  /** The texts that the user has entered, by the keys of their fields. */
  extraFields?: Record<string, string>;
}

export interface GiftCheckoutResult {
  orderId: string;
  /** One entry for each unit. */
  gifts: { productCode: string; cabinetEntryId: string }[];
}

/** The state of the recording in which a role thanks for a gift. */
export enum GiftCabinetVoiceStatus {
  Failed = 'failed',
  None = 'none',
  Pending = 'pending',
  Ready = 'ready',
}

/** A gift in a role's cabinet, as the server returns it. */
export interface GiftCabinetEntry {
  id: string;
  orderId: string;
  /** The idempotency key of the order that contained the gift. */
  idempotencyKey: string;
  giftedAt: number;
  productCode: string;
  voiceStatus: `${GiftCabinetVoiceStatus}`;
  heartVoiceText: string;
  heartVoiceAudio?: { audioUrl: string; audioDuration?: number };
}

/** A gift in a role's cabinet, as the app shows it. */
export interface GiftCabinetRecord {
  id: string;
  giftedAt: number;
  /** In the format "YYYY-MM-DD". Empty if the time is invalid. */
  date: string;
  productCode: string;
  giftId: string;
  /** Empty if this device does not know the name yet. */
  giftName: string;
  heartVoiceText: string;
  heartVoiceAudioUrl?: string;
  /** In seconds. */
  heartVoiceAudioDuration?: number;
}
