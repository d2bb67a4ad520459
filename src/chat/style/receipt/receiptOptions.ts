import { resolveReadReceiptStyleFromCode, type ReadReceiptStyleKey } from '@/ui/bubbles';
import { getLocalizedStoreItemName, type StoreItem } from '../storeItems';

export interface ReadReceiptOption {
  /** The item's id; the default style is no item. */
  id?: string;
  key: ReadReceiptStyleKey;
  name: string;
}

/** The default style and those of the store that this version can draw. */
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
