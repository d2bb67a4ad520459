/** What a gift asks of its buyer besides the message. */
export interface GiftExtraField {
  key: string;
  placeholder: string;
  required: boolean;
  maxLength: number;
}

/** A gift as the server offers it. */
export interface GiftProduct {
  id: string;
  /** Chooses the texts and pictures that come with the app. */
  code: string;
  name: string;
  description: string;
  /** Of one, in Pirra. */
  price: number;
  sold: number;
  /** How many the user may still buy this week; absent without a limit. */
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
  /** Ready to be read. */
  sold: string;
  /** Infinite without a limit. */
  weeklyLimit: number;
  extraFields: GiftExtraField[];
}

export interface GiftCheckoutItem {
  productId: string;
  quantity: number;
  /** What the buyer wrote, by the fields' keys. */
  extraFields?: Record<string, string>;
}

export interface GiftCheckoutResult {
  orderId: string;
  /** One for each unit. */
  gifts: { productCode: string; cabinetEntryId: string }[];
}

/** How far the role's spoken thanks for a gift are. */
export enum GiftCabinetVoiceStatus {
  Failed = 'failed',
  None = 'none',
  Pending = 'pending',
  Ready = 'ready',
}

/** A gift in a role's cabinet, as the server keeps it. */
export interface GiftCabinetEntry {
  id: string;
  orderId: string;
  /** Of the order, as the app has named it. */
  idempotencyKey: string;
  giftedAt: number;
  productCode: string;
  voiceStatus: `${GiftCabinetVoiceStatus}`;
  heartVoiceText: string;
  heartVoiceAudio?: { audioUrl: string; audioDuration?: number };
}

/** A gift in a role's cabinet, as it is shown. */
export interface GiftCabinetRecord {
  id: string;
  giftedAt: number;
  /** "YYYY-MM-DD", or empty. */
  date: string;
  productCode: string;
  giftId: string;
  /** Empty while no catalogue has named it. */
  giftName: string;
  heartVoiceText: string;
  heartVoiceAudioUrl?: string;
  /** In seconds. */
  heartVoiceAudioDuration?: number;
}
