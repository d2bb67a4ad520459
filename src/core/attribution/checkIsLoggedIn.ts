import { API_STORAGES } from '../app';
import { SyncStorage } from '../state';

/** Whether somebody is signed in on this device, without asking the backend. */
export const checkIsLoggedIn = (): boolean => !!SyncStorage.getItem(API_STORAGES.ACCESS_TOKEN);
