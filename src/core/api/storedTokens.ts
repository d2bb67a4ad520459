import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';

/* The first page imports this file, so everything imported here delays it. */

/** After another tab has taken over the session, the stored tokens may be another user's. */
const readToken = (key: string): string | null =>
  storageAccess.canWrite ? SyncStorage.getItem(key) : null;

export const getToken = (): string | null => readToken(API_STORAGES.ACCESS_TOKEN);

export const getRefreshToken = (): string | null => readToken(API_STORAGES.REFRESH_TOKEN);

/** Whether a user is signed in on this device. Does not ask the server. */
export const checkIsLoggedIn = (): boolean => !!getToken();
