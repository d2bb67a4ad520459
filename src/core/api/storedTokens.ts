import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';

/*
 * Import as little as possible here, because browsers must download this file and its imports
 * before they can show the first page.
 */

/**
 * Returns a stored token. Returns null if another tab has signed in or out, because the stored
 * token may then belong to another user.
 */
const readToken = (key: string): string | null =>
  storageAccess.canWrite ? SyncStorage.getItem(key) : null;

export const getToken = (): string | null => readToken(API_STORAGES.ACCESS_TOKEN);

export const getRefreshToken = (): string | null => readToken(API_STORAGES.REFRESH_TOKEN);

/** Whether a user is signed in on this device. Does not ask the server. */
export const checkIsLoggedIn = (): boolean => !!getToken();
