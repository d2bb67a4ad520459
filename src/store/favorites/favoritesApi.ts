import { apiClient } from '@/core/api';
import type {
  FavoriteListType,
  FavoriteMessageStatus,
  FavoriteMessageType,
  FavoriteResponseType,
  FavoriteSenderType,
  TransferContentStatus,
} from './serverValues';

const FAVORITES_PATH = '/v1/chat/messages/favorites/';
const FAVORITES_PAGE_LIMIT = 20;

/** A favourite message as the server returns it. */
export interface FavoriteRecord {
  id: string;
  cid: string;
  clientMessageId: string;
  clientMessageTs: number;
  type: `${FavoriteResponseType}`;
  message: {
    type?: `${FavoriteMessageType}`;
    status?: `${FavoriteMessageStatus}`;
    senderType: `${FavoriteSenderType}`;
    senderId?: string;
    textContent?: { text?: string } | null;
    mediaContent?: { url?: string; description?: string; duration?: number } | null;
    transferContent?: { status?: `${TransferContentStatus}`; [field: string]: unknown } | null;
    extra?: { voiceId?: unknown; voice_id?: unknown } | null;
  };
}

export interface FavoritesPage {
  favorites: FavoriteRecord[];
  hasMore: boolean;
  loadMoreKey?: string;
}

export interface FavoritesRequest {
  limit?: number;
  loadMoreKey?: string;
  type?: `${FavoriteListType}`;
}

export const favoriteMessage = (cid: string, clientMessageId: string) =>
  apiClient.post(FAVORITES_PATH, { cid, clientMessageId });

export const unfavoriteMessage = (cid: string, clientMessageId: string) =>
  apiClient.delete(FAVORITES_PATH, { data: { cid, clientMessageId } });

export const getFavorites = ({
  limit = FAVORITES_PAGE_LIMIT,
  loadMoreKey,
  type,
}: FavoritesRequest = {}) =>
  apiClient.get<FavoritesPage>(FAVORITES_PATH, { limit, loadMoreKey, type });

/**
 * Fetches pages of the user's favourites until a page contains favourites of the given type.
 * Returns only the favourites of that type. `hasMore` and `loadMoreKey` are those of the last page.
 */
export async function getFavoritesByCurrentType({
  type,
  loadMoreKey,
  limit,
}: FavoritesRequest): Promise<FavoritesPage> {
  const requestedCursors = new Set<string | undefined>();
  let cursor = loadMoreKey;
  do {
    requestedCursors.add(cursor);
    const page = await getFavorites({ limit, loadMoreKey: cursor });
    const favorites = page.favorites.filter(
      (favorite) => !type || (favorite.message.type ?? favorite.type) === type,
    );
    if (favorites.length || !page.hasMore || !page.loadMoreKey) return { ...page, favorites };
    cursor = page.loadMoreKey;
  } while (!requestedCursors.has(cursor));
  // The server has returned the same `loadMoreKey` twice, so further requests would never end.
  throw new Error('Favorites pagination cursor did not advance');
}
