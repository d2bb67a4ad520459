import { apiClient } from '@/core/api';
import type { RolesPageResponse } from '../contacts/botApi';

export interface CreatorProfile {
  uid: string;
  name: string;
  avatar: string;
  bio: string;
}

interface CreatorAccount {
  status?: string;
  creatorInfo?: Partial<CreatorProfile>;
}

export type CreatorBotPage = Partial<RolesPageResponse>;

interface CreatorRolesRequest {
  limit: number;
  /** The `loadMoreKey` of the previous page. Empty for the first page. */
  loadMoreKey: string;
  languageCode?: string;
  /** If missing, the response contains roles of all categories. */
  categoryCodes?: string[];
}

interface PaginationOptions {
  limit?: number;
  loadMoreKey?: string;
}

export const CREATOR_CATEGORY_POPULAR = 'POPULAR';

const createPageQuery = ({ limit = 20, loadMoreKey }: PaginationOptions) => ({
  limit,
  // Leave out an empty key. It stands for the first page, which must be requested without a key.
  loadMoreKey: loadMoreKey || undefined,
});

export const getCreatorMe = () => apiClient.get<CreatorAccount>('/v1/creator/me');

export const isCreatorAccount = (account?: CreatorAccount | null): boolean =>
  account?.status === 'ACTIVE';

export const updateCreatorProfile = (patch: Partial<CreatorProfile>) =>
  apiClient.post('/v1/creator/me/update', patch);

/** Fetches a page of published roles, from all creators. */
export const getCreatorBots = ({
  limit,
  loadMoreKey,
  languageCode,
  categoryCodes,
}: CreatorRolesRequest) =>
  apiClient.post<CreatorBotPage>('/v1/bot/creator/paginate', {
    limit,
    loadMoreKey,
    languageCode: languageCode || undefined,
    categoryCodes,
  });

/** Fetches the signed-in user's own roles, including unpublished ones. */
export const getMyCreatorBots = (page: PaginationOptions = {}) =>
  apiClient.get<CreatorBotPage>('/v1/creator/me/bots', createPageQuery(page));

export const getCreatorPublicProfile = (uid: string) =>
  apiClient.get<CreatorProfile>('/v1/creator/profile', { uid });

export const getCreatorPublicBots = ({ uid, ...page }: PaginationOptions & { uid: string }) =>
  apiClient.get<CreatorBotPage>('/v1/creator/bots', { uid, ...createPageQuery(page) });
