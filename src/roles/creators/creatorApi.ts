import { apiClient } from '@/core/api';
import type { BotPage } from '../contacts/botApi';

/** A creator's public face. */
export interface CreatorProfile {
  uid: string;
  name: string;
  avatar: string;
  bio: string;
}

interface CreatorMe {
  status?: string;
  creatorInfo?: Partial<CreatorProfile>;
}

/** One page of roles, as the server sends them. */
export type CreatorBotPage = Partial<BotPage>;

interface CreatorBotsRequest {
  limit: number;
  /** The key of the page before; empty for the first one. */
  loadMoreKey: string;
  languageCode?: string;
  /** Without any, the roles of all categories. */
  categoryCodes?: string[];
}

interface PageOptions {
  limit?: number;
  loadMoreKey?: string;
}

export const CREATOR_CATEGORY_POPULAR = 'POPULAR';

const toPageQuery = ({ limit = 20, loadMoreKey }: PageOptions) => ({
  limit,
  ...(loadMoreKey && { loadMoreKey }),
});

/** The signed-in user as a creator. */
export const getCreatorMe = () => apiClient.get<CreatorMe>('/v1/creator/me');

export const isCreatorAccount = (answer?: CreatorMe | null): boolean => answer?.status === 'ACTIVE';

export const updateCreatorProfile = (patch: Partial<CreatorProfile>) =>
  apiClient.post('/v1/creator/me/update', patch);

/** The roles that creators have published. */
export const getCreatorBots = ({
  limit,
  loadMoreKey,
  languageCode,
  categoryCodes,
}: CreatorBotsRequest) =>
  apiClient.post<CreatorBotPage>('/v1/bot/creator/paginate', {
    limit,
    loadMoreKey,
    ...(languageCode && { languageCode }),
    ...(categoryCodes && { categoryCodes }),
  });

/** The signed-in user's own roles, also those that nobody else sees. */
export const getMyCreatorBots = (page: PageOptions = {}) =>
  apiClient.get<CreatorBotPage>('/v1/creator/me/bots', toPageQuery(page));

export const getCreatorPublicProfile = (uid: string) =>
  apiClient.get<CreatorProfile>('/v1/creator/profile', { uid });

/** What a creator shows to everybody. */
export const getCreatorPublicBots = ({ uid, ...page }: PageOptions & { uid: string }) =>
  apiClient.get<CreatorBotPage>('/v1/creator/bots', { uid, ...toPageQuery(page) });
