import { queryOptions } from '@tanstack/react-query';
import { apiClient, QUIETLY } from '@/core/api';
import { i18n, toModelDisplayLocale } from '@/core/i18n';
import { queryKeys } from '@/core/query';

/** An AI model that can answer in the chats. */
export interface RoutingMapping {
  /** Travels with every AI job. */
  routingKey: string;
  displayName: string;
  /** Its place in the list, ascending. */
  displayOrder: number;
  description: string;
  /** Pirra for one message. */
  cost: number;
  tags?: string[];
  enabled: boolean;
  version: string;
}

export const AUTO_ROUTING_KEY = 'auto';

/** The app's own choice. Its name and description come from the dictionaries. */
const AUTO: RoutingMapping = {
  routingKey: AUTO_ROUTING_KEY,
  displayName: '基础模型',
  displayOrder: 0,
  description: '极速响应，超高性价比',
  cost: 1,
  enabled: true,
  version: '1.0.0',
};

/** Each chat asks for the name of its model. The list of models says itself when it is missing. */
export const getRoutingModals = (locale: string): Promise<RoutingMapping[]> =>
  apiClient.get('/v1/llm/routing-mappings', { locale }, QUIETLY);

const HOUR = 3_600_000;

export const queryParams = {
  /** Made at each use, since the names come in the language of the app. */
  get routingModals() {
    const locale = toModelDisplayLocale(i18n.language);
    return queryOptions({
      queryKey: [queryKeys.routingModals, locale],
      queryFn: async () => [AUTO, ...(await getRoutingModals(locale))],
      staleTime: HOUR,
    });
  },
};
