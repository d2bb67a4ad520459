import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { API_STORAGES, APP_ID, APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { i18n, toBackendLanguageTag } from '../i18n';
import { SyncStorage } from '../state/syncStorage';

/**
 * Returns query parameters that identify the installation. The page expects them without encoding.
 */
function getInstallationQuery(): string {
  const attributes = JSON.stringify({
    buildNo: APP_IDENTITY_HEADERS['App-BuildNo'],
    bundleId: APP_IDENTITY_HEADERS['App-BundleId'],
    os: APP_IDENTITY_HEADERS.OS,
    osVersion: APP_IDENTITY_HEADERS['OS-Version'],
  });
  const version = APP_IDENTITY_HEADERS['App-Version'];
  return `version=${version}&deviceId=${getUUID()}&attachedAttributes=${attributes}`;
}

/** Returns query parameters that sign the user in on the company's web pages. */
export async function getWebviewQueries(): Promise<string> {
  const { token, refreshToken } = await apiClient.updateToken();
  return `a_token=${token ?? ''}&r_token=${refreshToken ?? ''}&${getInstallationQuery()}`;
}

function buildUrl(query: string, tag?: string): string {
  const feedbackUrl =
    SyncStorage.getItem(API_STORAGES.ENV) === 'beta'
      ? settings.feedbackUrlBeta
      : settings.feedbackUrl;
  // Without a configured page, use the backend's.
  const host = feedbackUrl || settings.apiUrls[apiClient.getEnv()];
  const language = toBackendLanguageTag(i18n.language);
  const url = `${host}/feedback-next/${APP_ID}?${query}&lang=${language}&mainLang=zh-tw`;
  return tag ? `${url}&tag=${encodeURIComponent(tag)}` : url;
}

/** The page that was opened last, with and without the user's tokens. */
let lastPage = { url: '', signedInUrl: Promise.resolve('') };

/**
 * Returns the URL of the feedback page without the user's tokens. Use it in the route, because
 * browsers store routes in their history and crash reports contain them. The tokens are already
 * fetched for `resolveSignedInUrl`.
 */
export function createFeedbackUrl(tag?: string): string {
  const url = buildUrl(getInstallationQuery(), tag);
  const signedInUrl = getWebviewQueries().then((query) => buildUrl(query, tag));
  lastPage = { url, signedInUrl };
  return url;
}

/**
 * Resolves to the URL with which the user is signed in. All URLs except the last feedback page stay
 * as is.
 */
export const resolveSignedInUrl = async (url: string): Promise<string> =>
  url === lastPage.url ? lastPage.signedInUrl : url;
