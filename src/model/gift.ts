/** One bought gift, as the chat shows it. */
export interface GiftParamsItem {
  /** Of the product. */
  id: string;
  /** In the buyer's language. */
  name: string;
  code: string;
  quantity: number;
  /** Of one, in Pirra. */
  price: number;
  /** What the buyer filled in besides the message, such as a second name on a deed. */
  extraFields?: Record<string, string>;
  /** Where it stands in the role's gift cabinet; absent when the server did not say. */
  cabinetEntryId?: string;
}

/** Paid gifts on their way to the chat with the role that got them. */
export interface GiftParams {
  contactId: string;
  orderId: string;
  /** Never empty. */
  message: string;
  /** One for each unit. */
  items: GiftParamsItem[];
  /** Called once the message database has all messages of these gifts. */
  onStored?: () => void;
}
