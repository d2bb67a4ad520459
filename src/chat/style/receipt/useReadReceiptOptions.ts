import { useQuery } from '@tanstack/react-query';
import { useTranslation } from 'react-i18next';
import { resolveReadReceiptStyleFromCode, type ReadReceiptStyleKey } from '@/ui/bubbles';
import { createStoreItemsQuery, getLocalizedStoreItemName, type StoreItem } from '../storeItems';

export interface ReadReceiptOption {
  /** Id of the shop item. Undefined for the default style. */
  id?: string;
  key: ReadReceiptStyleKey;
  name: string;
}

const toReadReceiptOption = ({ id, code, name, contentConfig }: StoreItem): ReadReceiptOption => ({
  id,
  key: resolveReadReceiptStyleFromCode(code),
  name: getLocalizedStoreItemName(name, contentConfig?.locales),
});

/**
 * Fetches the read-receipt styles in the shop. `options` contains the default style and the shop's
 * styles that this app version knows. `options` is undefined until the shop's styles are loaded.
 */
export function useReadReceiptOptions() {
  const { t } = useTranslation();
  const { data, isLoading, isError, refetch } = useQuery(
    createStoreItemsQuery('READ_MESSAGE_STYLE'),
  );
  const knownOptions = data?.map(toReadReceiptOption).filter(({ key }) => key !== 'default');
  const defaultOption: ReadReceiptOption = { key: 'default', name: t('默认') };
  return {
    options: knownOptions && [defaultOption, ...knownOptions],
    listState: { isLoading, isError, onRetry: () => void refetch() },
  };
}
