import { queryOptions } from '@tanstack/react-query';
import { apiClient } from '@/core/api';
import { getAppLanguage } from '@/core/i18n';
import { queryKeys } from '@/core/query';

/** The translated texts of a shop item, by language code. */
type StoreItemTranslations = Record<
  string,
  { name?: string | null; description?: string | null } | undefined
>;

/** A bubble theme or a read-receipt style in the app's shop. The server calls the shop "store". */
export interface StoreItem {
  id: string;
  /** Identifies the theme or style in the app's code, for example `chat_bubble_mint`. */
  code: string;
  name: string;
  description?: string;
  contentConfig?: { locales?: StoreItemTranslations; tags?: unknown };
}

/** The shop's category for bubble themes and read-receipt styles. */
const PERSONALIZATION_CATEGORY = 'PERSONALIZATION';

interface StoreItemFilter {
  category: typeof PERSONALIZATION_CATEGORY;
  /** If undefined, the server returns items of all types. */
  type?: 'CHAT_BUBBLE_STYLE' | 'READ_MESSAGE_STYLE';
}

export const getStoreItems = async (query: StoreItemFilter): Promise<StoreItem[]> =>
  (await apiClient.get<{ items?: StoreItem[] }>('/v1/store/items', query)).items ?? [];

const STALE_TIME_MS = 10 * 60_000;

export const createStoreItemsQuery = (type?: StoreItemFilter['type']) =>
  queryOptions({
    queryKey: [queryKeys.storeItems, PERSONALIZATION_CATEGORY, ...(type ? [type] : [])],
    queryFn: () => getStoreItems({ category: PERSONALIZATION_CATEGORY, type }),
    staleTime: STALE_TIME_MS,
  });

export const getLocalizedStoreItemName = (name: string, locales?: StoreItemTranslations): string =>
  locales?.[getAppLanguage()]?.name ?? name;

export const getLocalizedStoreItemDescription = (
  description: string | undefined,
  locales?: StoreItemTranslations,
): string | undefined => locales?.[getAppLanguage()]?.description ?? description;
