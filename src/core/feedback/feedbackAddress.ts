import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { API_STORAGES, APP_ID, APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { i18n, toBackendLanguageTag } from '../i18n';
import { SyncStorage } from '../state/syncStorage';

/** Which installation asks. The page takes the values as they are, without encoding. */
function identityQueries(): string {
  const attributes = JSON.stringify({
    buildNo: APP_IDENTITY_HEADERS['App-BuildNo'],
    bundleId: APP_IDENTITY_HEADERS['App-BundleId'],
    os: APP_IDENTITY_HEADERS.OS,
    osVersion: APP_IDENTITY_HEADERS['OS-Version'],
  });
  const version = APP_IDENTITY_HEADERS['App-Version'];
  return `version=${version}&deviceId=${getUUID()}&attachedAttributes=${attributes}`;
}

/** What signs the user in on the maker's web pages. */
export async function getWebviewQueries(): Promise<string> {
  const { token, refreshToken } = await apiClient.updateToken();
  return `a_token=${token ?? ''}&r_token=${refreshToken ?? ''}&${identityQueries()}`;
}

function buildAddress(queries: string, tag?: string): string {
  const feedbackUrl =
    SyncStorage.getItem(API_STORAGES.ENV) === 'beta'
      ? settings.feedbackUrlBeta
      : settings.feedbackUrl;
  // The backend has such a page too, and a phone needs to know where.
  const host = feedbackUrl || settings.apiUrls[apiClient.getEnv()];
  const language = toBackendLanguageTag(i18n.language);
  const address = `${host}/feedback-next/${APP_ID}?${queries}&lang=${language}&mainLang=zh-tw`;
  return tag ? `${address}&tag=${encodeURIComponent(tag)}` : address;
}

/** Of the page that was opened last. */
let opened = { address: '', signedInAddress: Promise.resolve('') };

/**
 * The feedback page's address without the user's tokens, for the route: a browser shows a
 * route's parameters and keeps them in its history, and crash reports list them. What signs the user
 * in there is fetched meanwhile.
 */
export function createFeedbackAddress(tag?: string): string {
  const address = buildAddress(identityQueries(), tag);
  const signedInAddress = getWebviewQueries().then((queries) => buildAddress(queries, tag));
  opened = { address, signedInAddress };
  return address;
}

/** The address that the web page screen loads for the one that its route names. */
export const resolvePageAddress = async (address: string): Promise<string> =>
  address === opened.address ? opened.signedInAddress : address;
