import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { APP_ID, APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { i18n, toBackendLanguageTag } from '../i18n';

/**
 * Returns query parameters that identify the installation. The feedback page expects them
 * unencoded.
 */
function getInstallationQueryParams(): string {
  const attributes = JSON.stringify({
    buildNo: APP_IDENTITY_HEADERS['App-BuildNo'],
    bundleId: APP_IDENTITY_HEADERS['App-BundleId'],
    os: APP_IDENTITY_HEADERS.OS,
    osVersion: APP_IDENTITY_HEADERS['OS-Version'],
  });
  const version = APP_IDENTITY_HEADERS['App-Version'];
  return `version=${version}&deviceId=${getUUID()}&attachedAttributes=${attributes}`;
}

/**
 * Returns query parameters with the user's tokens. Never rejects. If the tokens cannot be
 * refreshed, the page opens without signing the user in.
 */
async function fetchSignInQueryParams(): Promise<string> {
  const { token, refreshToken } = await apiClient.updateToken();
  return `a_token=${token ?? ''}&r_token=${refreshToken ?? ''}`;
}

/** Returns query parameters that sign the user in on the company's web pages. Never rejects. */
export const getWebviewQueries = async (): Promise<string> =>
  `${await fetchSignInQueryParams()}&${getInstallationQueryParams()}`;

/** Returns the part of the feedback page's URL that is always the same, including the "?". */
function getFeedbackUrlStart(): string {
  const environment = apiClient.getEnv();
  const feedbackUrl = environment === 'beta' ? settings.feedbackUrlBeta : settings.feedbackUrl;
  // If no URL is configured, use the feedback page on the backend's server.
  return `${feedbackUrl || settings.apiUrls[environment]}/feedback-next/${APP_ID}?`;
}

/**
 * Returns the URL of the feedback page. It contains no tokens, because the route to the page
 * appears in the browser's history and in crash reports.
 */
export function getFeedbackUrl(tag?: string): string {
  const language = toBackendLanguageTag(i18n.language);
  const query = `${getInstallationQueryParams()}&lang=${language}&mainLang=zh-tw`;
  return getFeedbackUrlStart() + query + (tag ? `&tag=${encodeURIComponent(tag)}` : '');
}

/**
 * Adds the user's tokens to the URL of the feedback page. Resolves to any other URL unchanged, so
 * that a link from outside cannot send the tokens to another page. Never rejects.
 */
export async function addSignInTokensToFeedbackUrl(url: string): Promise<string> {
  const urlStart = getFeedbackUrlStart();
  if (!url.startsWith(urlStart)) return url;
  return `${urlStart}${await fetchSignInQueryParams()}&${url.slice(urlStart.length)}`;
}
