/** A required or optional text field for a gift, such as the co-owner's name on a villa deed. */
export interface GiftExtraField {
  key: string;
  placeholder: string;
  required: boolean;
  maxLength: number;
}

/** A gift as the server returns it. */
export interface GiftProduct {
  id: string;
  /** The product code. Selects the built-in texts and images of the gift. */
  code: string;
  name: string;
  description: string;
  /** The price of one unit in Pirra, the app's currency. */
  price: number;
  sold: number;
  /** How many units the user can still buy this week. Missing if there is no limit. */
  purchasableQuantity?: number;
  extraFields?: GiftExtraField[];
}

/** A gift with its translated texts and built-in images, as the shop shows it. */
export interface GiftItem {
  id: string;
  code: string;
  name: string;
  description: string;
  price: number;
  image: number;
  detailImage: number;
  /** The translated text that shows how many units were sold. */
  sold: string;
  /**
   * The weekly limit minus the units that the user has already bought this week. `Infinity` if
   * there is no limit.
   */
  weeklyLimit: number;
  extraFields: GiftExtraField[];
}

export interface GiftCheckoutItem {
  productId: string;
  quantity: number;
  /** The texts that the user has entered for the gift's extra fields, by the keys of the fields. */
  extraFields?: Record<string, string>;
}

export interface GiftCheckoutResult {
  orderId: string;
  /** Contains one entry for each unit bought. */
  gifts: { productCode: string; cabinetEntryId: string }[];
}

/** The state of the recording in which a role thanks the user for a gift. */
export enum GiftCabinetVoiceStatus {
  Failed = 'failed',
  None = 'none',
  Pending = 'pending',
  Ready = 'ready',
}

/** A gift that a role has received, as the server returns it. */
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

/** A gift that a role has received, as the app shows it. */
export interface GiftCabinetRecord {
  id: string;
  giftedAt: number;
  /** The date of the gift, in the format "YYYY-MM-DD". Empty if the server's time is invalid. */
  date: string;
  productCode: string;
  giftId: string;
  /** The translated name. Empty if the name is not stored on this device yet. */
  giftName: string;
  heartVoiceText: string;
  heartVoiceAudioUrl?: string;
  /** The duration of the role's voice message about the gift, in seconds. */
  heartVoiceAudioDuration?: number;
}
