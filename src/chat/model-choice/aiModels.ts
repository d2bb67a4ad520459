import { queryOptions } from '@tanstack/react-query';
import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { i18n, toModelDisplayLocale } from '@/core/i18n';
import { queryKeys } from '@/core/query';

/** An AI model that users can select for their chats. */
export interface AiModel {
  /** The key of the model in AI requests. */
  routingKey: string;
  /**
   * Do not show `displayName` and `description` directly, because those of the basic model are not
   * translated. Use `getAiModelName` and `getAiModelDescription`.
   */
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

export const DEFAULT_MODEL_KEY = 'auto';

/**
 * The basic model, which the server does not list. The app shows the texts `auto_name` and
 * `auto_description` of its dictionaries instead of the name and the description here.
 */
const DEFAULT_MODEL: AiModel = {
  routingKey: DEFAULT_MODEL_KEY,
  displayName: '基础模型',
  displayOrder: 0,
  description: '极速响应，超高性价比',
  cost: 1,
  enabled: true,
  version: '1.0.0',
};

const AI_MODELS_CACHE_TTL_MS = 3_600_000;

/**
 * Fetches all AI models except the basic one. Shows no error toast, because each chat sends this
 * request. The list of models shows the error instead.
 */
export const fetchAiModels = (locale: string): Promise<AiModel[]> =>
  apiClient.get('/v1/llm/routing-mappings', { locale }, WITHOUT_ERROR_TOASTS);

/**
 * Returns the query options for fetching all AI models, with names in the app's current language.
 * Call this function in each render, because the user can change the language.
 */
export function createAiModelsQuery() {
  const locale = toModelDisplayLocale(i18n.language);
  return queryOptions({
    queryKey: [queryKeys.routingModals, locale],
    queryFn: async () => [DEFAULT_MODEL, ...(await fetchAiModels(locale))],
    staleTime: AI_MODELS_CACHE_TTL_MS,
  });
}
