/** A purchased gift, as the chat shows it. */
export interface GiftParamsItem {
  /** The id of the product in the gift shop. */
  id: string;
  /** The name in the buyer's language. */
  name: string;
  code: string;
  quantity: number;
  /** The price of one unit in Pirra, the in-app currency. */
  price: number;
  /** Additional texts that the buyer has entered, such as the name of a villa's co-owner. */
  extraFields?: Record<string, string>;
  /** The id of the gift in the role's gift cabinet. Missing if the server did not return it. */
  cabinetEntryId?: string;
}

/** Purchased gifts for a role. The chat stores them as messages. */
export interface GiftParams {
  contactId: string;
  orderId: string;
  /** The buyer's message to the role. Never empty. */
  message: string;
  /** The purchased gifts. A gift that was bought twice occurs twice. */
  items: GiftParamsItem[];
  /** Called when all messages about these gifts are stored. */
  onStored?: () => void;
}
