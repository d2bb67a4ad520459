import { apiClient, apiPath, type ApiRequestOptions } from '@/core/api';
import type { BotRecord } from './botRecord';

interface RolesPageRequest {
  limit: number;
  /** The `loadMoreKey` of the previous page. Empty for the first page. */
  loadMoreKey: string;
  withDeleted: boolean;
}

export interface RolesPageResponse {
  bots: BotRecord[];
  hasMore: boolean;
  loadMoreKey: string;
}

/** Hides the API client's error toast for deleted roles, because the callers handle this case. */
const NO_TOAST_IF_ROLE_DELETED = { hideErrorOnDeleted: true };

export const createContact = (body: BotRecord, options?: ApiRequestOptions) =>
  apiClient.post<BotRecord>('/v1/bot/', body, options);

export const getBot = (botId: string, options?: ApiRequestOptions) =>
  apiClient.get<BotRecord>(apiPath`/v1/bot/${botId}`, undefined, options);

export const updateContact = (botId: string, body: BotRecord) =>
  apiClient.put<BotRecord>(apiPath`/v1/bot/${botId}`, body, {
    ...NO_TOAST_IF_ROLE_DELETED,
    isRepeatable: true,
  });

export const deleteContact = (botId: string) =>
  apiClient.delete<{ success?: boolean }>(apiPath`/v1/bot/${botId}`, NO_TOAST_IF_ROLE_DELETED);

export const getRemoteContacts = (page: RolesPageRequest, options?: ApiRequestOptions) =>
  apiClient.post<RolesPageResponse>('/v1/bot/paginate', page, options);

export const pinContact = (botId: string) =>
  apiClient.post<{ success?: boolean }>('/v1/bot/pin', { botId }, { isRepeatable: true });

export const unpinContact = (botId: string) =>
  apiClient.post<{ success?: boolean }>('/v1/bot/unpin', { botId }, { isRepeatable: true });
