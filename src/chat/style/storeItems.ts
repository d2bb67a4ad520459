import { apiClient } from '@/core/api';
import { getDefaultLanguageCode } from '@/core/i18n';
import { queryKeys } from '@/core/query';

/** Texts of an item by the app's language code. */
type StoreItemLocales = Record<
  string,
  { name?: string | null; description?: string | null } | undefined
>;

/** Something with which a chat can be dressed: a bubble or a read-receipt style. */
export interface StoreItem {
  id: string;
  /** Names the theme or style that the app draws. */
  code: string;
  name: string;
  description?: string;
  contentConfig?: { locales?: StoreItemLocales; tags?: unknown };
}

interface StoreItemQuery {
  category: 'PERSONALIZATION';
  /** Without one, all of the category. */
  type?: 'CHAT_BUBBLE_STYLE' | 'READ_MESSAGE_STYLE';
}

export const getStoreItems = async (query: StoreItemQuery): Promise<StoreItem[]> =>
  (await apiClient.get<{ items?: StoreItem[] }>('/v1/store/items', query)).items ?? [];

const FRESH_FOR_MS = 10 * 60_000;

/** The items as the cache holds them. */
export const storeItemsQuery = (type?: StoreItemQuery['type']) => ({
  queryKey: [queryKeys.storeItems, 'PERSONALIZATION', ...(type ? [type] : [])],
  queryFn: () => getStoreItems({ category: 'PERSONALIZATION', type }),
  staleTime: FRESH_FOR_MS,
});

export const getLocalizedStoreItemName = (name: string, locales?: StoreItemLocales): string =>
  locales?.[getDefaultLanguageCode()]?.name ?? name;

export const getLocalizedStoreItemDescription = (
  description: string | undefined,
  locales?: StoreItemLocales,
): string | undefined => locales?.[getDefaultLanguageCode()]?.description ?? description;
