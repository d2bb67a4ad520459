import { settings } from '@/platform/settings';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';
import type { ApiEnvironment } from './types';

let environment = (SyncStorage.getItem(API_STORAGES.ENV) || 'prod') as ApiEnvironment;
let customVersion = (SyncStorage.getItem(API_STORAGES.CUSTOM_VERSION) ?? '').trim();

export const getEnv = (): ApiEnvironment => environment;

export const getEnvironmentUrl = (): string => settings.apiUrls[environment];

export function storeEnvironment(name: ApiEnvironment): void {
  environment = name;
  SyncStorage.setItem(API_STORAGES.ENV, name);
}

/**
 * Returns the version of the backend that testers have chosen in the developer tools, or '' for the
 * default version.
 */
export const getCustomVersion = (): string => customVersion;

/**
 * Stores the version of the backend that a tester has chosen. An empty string selects the default
 * version.
 */
export function setCustomVersion(version: string): void {
  customVersion = version.trim();
  if (customVersion) SyncStorage.setItem(API_STORAGES.CUSTOM_VERSION, customVersion);
  else SyncStorage.removeItem(API_STORAGES.CUSTOM_VERSION);
}
