import { apiClient } from '@/core/api';
import type { PaginatedResponse } from '@/core/query/useInfiniteFetchAll';
import { settings } from '@/platform/settings';

/** A ready-made message that starts a conversation. */
export interface TopicItem {
  id: number | string;
  content: string;
  /** The app only shows topics with the status "ACTIVE". */
  status: string;
  tags?: string[];
}

/** Selects a table on the server, one of its views, and a page. */
interface BackendTableQuery {
  tableId?: string;
  viewId?: string;
  page?: number;
  pageSize?: number;
}

/**
 * Fetches a page of a table on the server. The app uses this function only for the table of topics.
 */
export const getDataProxyList = <Item>(params: BackendTableQuery) =>
  apiClient.get<PaginatedResponse<Item>>('/v1/data-proxy/data/list', params);

/** Fetches the item with the given id. No screen uses this function yet. */
export const getDataProxyItem = <Item>(params: BackendTableQuery & { id?: TopicItem['id'] }) =>
  apiClient.get<Item>('/v1/data-proxy/data/item', params);

const PAGE_SIZE = 50;

/** Fetches a page of the topics. Without `params`, this is the first page. */
export const getTopicList = (
  params: BackendTableQuery = {},
): Promise<PaginatedResponse<TopicItem>> =>
  getDataProxyList({
    tableId: settings.topicTableId,
    viewId: settings.topicViewId,
    page: 1,
    pageSize: PAGE_SIZE,
    ...params,
  });
