import { resolveReadReceiptStyleFromCode, type ReadReceiptStyleKey } from '@/ui/bubbles';
import { getLocalizedStoreItemName, type StoreItem } from '../storeItems';

export interface ReadReceiptOption {
  /** Id of the shop item. Undefined for the default style. */
  id?: string;
  key: ReadReceiptStyleKey;
  name: string;
}

/** Returns the default style, and all styles in the shop that this app version knows. */
export const getReadReceiptOptions = (
  defaultName: string,
  items: readonly StoreItem[] = [],
): ReadReceiptOption[] => [
  { key: 'default', name: defaultName },
  ...items
    .map(({ id, code, name, contentConfig }) => ({
      id,
      key: resolveReadReceiptStyleFromCode(code),
      name: getLocalizedStoreItemName(name, contentConfig?.locales),
    }))
    .filter(({ key }) => key !== 'default'),
];
