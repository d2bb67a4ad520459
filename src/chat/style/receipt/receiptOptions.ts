import { resolveReadReceiptStyleFromCode, type ReadReceiptStyleKey } from '@/ui/bubbles';
import { getLocalizedStoreItemName, type StoreItem } from '../storeItems';

export interface ReadReceiptOption {
  /** The shop item's id. The default style has none. */
  id?: string;
  key: ReadReceiptStyleKey;
  name: string;
}

/** Returns the default style, and those shop items that this version of the app can draw. */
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
