import { apiClient } from '@/core/api';
import { throwIfAborted } from '@/core/events';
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
  /**
   * The key to pass in the request for the next page. If it is missing, there is no next page, even
   * if `hasMore` is true.
   */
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

/**
 * Fetches a page of favourites. If `type` is given, the server returns only messages that had this
 * type when they became favourites.
 */
export const getFavorites = ({
  limit = FAVORITES_PAGE_LIMIT,
  loadMoreKey,
  type,
}: FavoritesRequest = {}) =>
  apiClient.get<FavoritesPage>(FAVORITES_PATH, { limit, loadMoreKey, type });

/**
 * Fetches favourites whose messages have the given type now. The app filters them on the device,
 * which can take many requests, so abort `signal` when the result is no longer needed.
 */
export async function getFavoritesByCurrentType(
  { type, loadMoreKey, limit }: FavoritesRequest,
  signal?: AbortSignal,
): Promise<FavoritesPage> {
  const requestedKeys = new Set<string | undefined>();
  let nextKey = loadMoreKey;
  for (;;) {
    // If the server returns a key that was already requested, stop. Otherwise, the app would
    // request the same pages forever.
    if (requestedKeys.has(nextKey)) throw new Error('Favorites pagination cursor did not advance');
    requestedKeys.add(nextKey);
    const page = await getFavorites({ limit, loadMoreKey: nextKey });
    if (signal) throwIfAborted(signal);
    const favorites = page.favorites.filter(
      (favorite) => !type || (favorite.message.type ?? favorite.type) === type,
    );
    const isLastPage = !page.hasMore || !page.loadMoreKey;
    if (favorites.length > 0 || isLastPage) return { ...page, favorites };
    nextKey = page.loadMoreKey;
  }
}
