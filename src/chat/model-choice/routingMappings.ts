import { queryOptions } from '@tanstack/react-query';
import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { i18n, toModelDisplayLocale } from '@/core/i18n';
import { queryKeys } from '@/core/query';

/** An AI model that users can select for their chats. */
export interface RoutingMapping {
  /** The key of the model in AI requests. */
  routingKey: string;
  displayName: string;
  /** The position in the list. Models with lower numbers are listed first. */
  displayOrder: number;
  description: string;
  /** The price of one message, in Pirra (the app's currency). */
  cost: number;
  tags?: string[];
  enabled: boolean;
  version: string;
}

export const BASIC_MODEL_KEY = 'auto';

/**
 * The basic model. The server does not list this model. Its name and description are in the app's
 * dictionaries.
 */
const BASIC_MODEL: RoutingMapping = {
  routingKey: BASIC_MODEL_KEY,
  displayName: '基础模型',
  displayOrder: 0,
  description: '极速响应，超高性价比',
  cost: 1,
  enabled: true,
  version: '1.0.0',
};

/**
 * Fetches the AI models. (Other code relies on the misspelling "Modals".) Shows no error toast,
 * because each chat sends this request. The list of models shows the error instead.
 */
export const getRoutingModals = (locale: string): Promise<RoutingMapping[]> =>
  apiClient.get('/v1/llm/routing-mappings', { locale }, WITHOUT_ERROR_TOASTS);

const HOUR_MS = 3_600_000;

const createModelsQuery = (locale: string) =>
  queryOptions({
    queryKey: [queryKeys.routingModals, locale],
    queryFn: async () => [BASIC_MODEL, ...(await getRoutingModals(locale))],
    staleTime: HOUR_MS,
  });

export const queryParams = {
  /**
   * The query for the list of AI models, with names in the app's language. A getter, so that the
   * query has the current language each time a component renders.
   */
  get routingModals() {
    return createModelsQuery(toModelDisplayLocale(i18n.language));
  },
};
