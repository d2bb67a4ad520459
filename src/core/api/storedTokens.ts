import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';

/* Import as little as possible here: this file is part of the first load in browsers. */

/**
 * Returns a stored token, or null in a tab whose session has ended because another tab signed in or
 * out: the token may be another user's.
 */
const readToken = (key: string): string | null =>
  storageAccess.canWrite ? SyncStorage.getItem(key) : null;

export const getToken = (): string | null => readToken(API_STORAGES.ACCESS_TOKEN);

export const getRefreshToken = (): string | null => readToken(API_STORAGES.REFRESH_TOKEN);

/** Whether a user is signed in on this device. Does not ask the server. */
export const checkIsLoggedIn = (): boolean => !!getToken();
