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

/**
 * The backend stores lists, such as the topics, in tables. This query selects a table, one of its
 * views, and a page.
 */
interface BackendTableQuery {
  tableId?: string;
  viewId?: string;
  page?: number;
  pageSize?: number;
}

export const getDataProxyList = <Item>(params: BackendTableQuery) =>
  apiClient.get<PaginatedResponse<Item>>('/v1/data-proxy/data/list', params);

export const getDataProxyItem = <Item>(params: BackendTableQuery) =>
  apiClient.get<Item>('/v1/data-proxy/data/item', params);

const PAGE_SIZE = 50;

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
