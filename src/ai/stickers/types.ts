/** A sticker in the catalogue. Unknown fields from the server are kept. */
export interface StickerItem {
  id: string;
  /** The name by which roles choose this sticker. */
  name: string;
  /** The image's URL. A sticker without an image cannot be sent. */
  image?: string;
  /**
   * "official" if this entry stands for a whole sticker pack from the store, not for a single
   * sticker.
   */
  source?: string;
  category?: string;
  categoryId?: string;
  [field: string]: unknown;
}

export interface StickerCategory {
  id: string;
  name: string;
  /** The URL of the category's icon. Empty for the two built-in categories. */
  image: string;
  author?: { name: string; link: string };
  stickers: StickerItem[];
}

export interface StickerStats {
  currentCustomEmojis: number;
  maxCustomEmojis: number;
  /** The number of sticker categories from the store that the user has added. */
  currentOfficialEmojis: number;
  maxOfficialEmojis?: number;
}
