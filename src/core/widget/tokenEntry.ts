import { homeScreenWidget } from '@/platform/widget';
import { getRefreshToken, getToken } from '../api/storedTokens';

/**
 * Stores a value for the home-screen widget. Never rejects, because the app also works without the
 * widget.
 */
export async function updateGeneralWidgetData(key: string, value: string): Promise<void> {
  await homeScreenWidget.setValue(key, value).catch(() => undefined);
}

/** Gives the widget the current tokens, which are null after a sign-out. Never rejects. */
export async function syncGeneralDataToWidget(): Promise<void> {
  const tokens = {
    accessToken: getToken(),
    refreshToken: getRefreshToken(),
  };
  await updateGeneralWidgetData('request_token', JSON.stringify(tokens));
}
