import { widgetHost } from '@/platform/widget';
import { API_STORAGES } from '../app';
import { SyncStorage } from '../state';

/**
 * Writes one text under one key of the storage that the home-screen widget reads. A failure
 * leaves what stood there: the app does not depend on its widget.
 */
export async function updateGeneralWidgetData(key: string, value: string): Promise<void> {
  await widgetHost.setValue(key, value).catch(() => undefined);
}

/** Gives the widget the tokens of the moment, null for each one that is not there. */
export async function syncGeneralDataToWidget(): Promise<void> {
  const tokens = {
    accessToken: SyncStorage.getItem(API_STORAGES.ACCESS_TOKEN),
    refreshToken: SyncStorage.getItem(API_STORAGES.REFRESH_TOKEN),
  };
  await updateGeneralWidgetData('request_token', JSON.stringify(tokens));
}
