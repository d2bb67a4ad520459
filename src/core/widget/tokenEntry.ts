import { widgetHost } from '@/platform/widget';
import { getRefreshToken, getToken } from '../api/storedTokens';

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
    accessToken: getToken(),
    refreshToken: getRefreshToken(),
  };
  await updateGeneralWidgetData('request_token', JSON.stringify(tokens));
}
