import { apiClient } from '@/core/api';
import type { PaginatedResponse } from '@/core/query/useInfiniteFetchAll';

/** Selects a table on the server and one of its views. */
interface TableQuery {
  tableId?: string;
  viewId?: string;
}

/** Fetches a page of a table. The first page is page 1. */
export const getDataProxyList = <Item>(params: TableQuery & { page?: number; pageSize?: number }) =>
  apiClient.get<PaginatedResponse<Item>>('/v1/data-proxy/data/list', params);

export const getDataProxyItem = <Item>(params: TableQuery & { id?: number | string }) =>
  apiClient.get<Item>('/v1/data-proxy/data/item', params);
