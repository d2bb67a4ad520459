/** A sticker as the catalogue lists it. What else the server says of it is carried along. */
export interface StickerItem {
  id: string;
  /** Roles choose stickers by name. */
  name: string;
  /** The address of the picture. Without one a sticker cannot be sent. */
  image?: string;
  /** "official" for the mark of a store category that the user has added. */
  source?: string;
  /** The name of the category that lists it. */
  category?: string;
  categoryId?: string;
  [field: string]: unknown;
}

export interface StickerCategory {
  id: string;
  name: string;
  /** The address of its icon; empty for the two built-in categories. */
  image: string;
  author?: { name: string; link: string };
  stickers: StickerItem[];
}

/** How many stickers the user has and may have. */
export interface StickerStats {
  currentCustomEmojis: number;
  maxCustomEmojis: number;
  /** Store categories that the user has added. */
  currentOfficialEmojis: number;
  maxOfficialEmojis?: number;
}
