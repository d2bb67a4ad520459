/** A purchased gift, as the chat shows it. */
export interface GiftParamsItem {
  /** The id of the product. */
  id: string;
  /** The name in the buyer's language. */
  name: string;
  code: string;
  quantity: number;
  /** The price of one unit in Pirra. */
  price: number;
  /** Additional texts from the buyer, such as a second name on a deed. */
  extraFields?: Record<string, string>;
  /** The id of the gift in the role's gift cabinet. Missing if the server did not return it. */
  cabinetEntryId?: string;
}

/** Purchased gifts, for the chat with the role that gets them. */
export interface GiftParams {
  contactId: string;
  orderId: string;
  /** Never empty. */
  message: string;
  /** One item for each unit. */
  items: GiftParamsItem[];
  /** Called when all messages about these gifts are stored. */
  onStored?: () => void;
}
