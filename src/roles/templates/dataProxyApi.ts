import { apiClient, apiPath, type ApiRequestOptions } from '@/core/api';

export enum DatasetKey {
  RoleTemplatesV2 = 'role_templates',
}

export interface DataProxyPage<Item> {
  data: Item[];
  /** `page` starts at 1. */
  pagination: { page: number; hasMore: boolean };
}

export interface RoleTemplateListQuery {
  datasetKey: DatasetKey;
  page?: number;
  pageSize?: number;
  language?: string;
}

/** Fetches a page of a data set, such as the role templates, from the server's data proxy. */
export const getDataProxyList = <Item>(
  { datasetKey, ...query }: RoleTemplateListQuery,
  options?: ApiRequestOptions,
) =>
  apiClient.get<DataProxyPage<Item>>(
    apiPath`/v2/data-proxy/datasets/${datasetKey}/items`,
    query,
    options,
  );

/** Fetches one item of a data set, such as a role template, from the server's data proxy. */
export const getDataProxyItem = <Item>({
  datasetKey,
  primaryValue,
}: {
  datasetKey: DatasetKey;
  /** The id of the item. */
  primaryValue: string;
}) =>
  apiClient.get<{ data?: Item | null }>(
    apiPath`/v2/data-proxy/datasets/${datasetKey}/items/${primaryValue}`,
  );
