import { storageRights } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';

/* The first page asks here whether somebody is signed in: what is imported comes with its load. */

/** A tab that has given its session up has no rights left. What is stored may be somebody else's. */
const read = (key: string): string | null =>
  storageRights.canWrite ? SyncStorage.getItem(key) : null;

export const getToken = (): string | null => read(API_STORAGES.ACCESS_TOKEN);

export const getRefreshToken = (): string | null => read(API_STORAGES.REFRESH_TOKEN);

/** Whether somebody is signed in here, without asking the backend. */
export const checkIsLoggedIn = (): boolean => !!getToken();
