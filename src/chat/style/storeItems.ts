import { apiClient } from '@/core/api';
import { getDefaultLanguageCode } from '@/core/i18n';
import { queryKeys } from '@/core/query';

/** Translated texts of an item, by language code. */
type StoreItemLocales = Record<
  string,
  { name?: string | null; description?: string | null } | undefined
>;

/** A bubble theme or read-receipt style that the user can choose for a chat. */
export interface StoreItem {
  id: string;
  /** Identifies the theme or style in the app's own code. */
  code: string;
  name: string;
  description?: string;
  contentConfig?: { locales?: StoreItemLocales; tags?: unknown };
}

interface StoreItemQuery {
  category: 'PERSONALIZATION';
  /** If absent, the server returns items of all types. */
  type?: 'CHAT_BUBBLE_STYLE' | 'READ_MESSAGE_STYLE';
}

export const getStoreItems = async (query: StoreItemQuery): Promise<StoreItem[]> =>
  (await apiClient.get<{ items?: StoreItem[] }>('/v1/store/items', query)).items ?? [];

const STALE_TIME_MS = 10 * 60_000;

/** Query options for the shop's items. */
export const storeItemsQuery = (type?: StoreItemQuery['type']) => ({
  queryKey: [queryKeys.storeItems, 'PERSONALIZATION', ...(type ? [type] : [])],
  queryFn: () => getStoreItems({ category: 'PERSONALIZATION', type }),
  staleTime: STALE_TIME_MS,
});

export const getLocalizedStoreItemName = (name: string, locales?: StoreItemLocales): string =>
  locales?.[getDefaultLanguageCode()]?.name ?? name;

export const getLocalizedStoreItemDescription = (
  description: string | undefined,
  locales?: StoreItemLocales,
): string | undefined => locales?.[getDefaultLanguageCode()]?.description ?? description;
