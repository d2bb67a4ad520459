import { AxiosError, type AxiosResponse } from 'axios';
import { toObjectOrEmpty } from '../app/json';
import {
  addSessionAndHeadersToRequest,
  throwIfSessionEnded,
} from './addSessionAndHeadersToRequest';
import { http } from './http';
import { isSignInPath } from './paths';
import { retryOrRejectRequest } from './retryOrRejectRequest';
import { updateServerClockOffset } from './serverTime';
import { readTokenPair, storeSession } from './tokens';
import type { ApiRequest } from './types';

/**
 * Matches web pages and truncated JSON. The HTTP client has already parsed complete JSON, and no
 * endpoint returns a plain text that begins like this.
 */
const HTML_OR_JSON_START_PATTERN = /^\s*[<{[]/;

/**
 * Treats invalid responses, such as the sign-in page of a public Wi-Fi network, as network errors,
 * because the server may have carried out the request.
 */
function rejectInvalidResponse(response: AxiosResponse<unknown>): AxiosResponse {
  const { config, data } = response;
  const { needs } = config as ApiRequest;
  const isBroken = typeof data === 'string' && HTML_OR_JSON_START_PATTERN.test(data);
  const lacksNeededField = !!needs && !toObjectOrEmpty(data)[needs];
  if (isBroken || lacksNeededField) {
    throw new AxiosError('No valid response from the server', AxiosError.ERR_NETWORK, config);
  }
  return response;
}

/**
 * Stores the tokens from the headers of a sign-in response. If the request has the option
 * `onTokens`, the caller stores the tokens later, because the user may still cancel the sign-in.
 */
function storeSignInTokens({ config, headers }: AxiosResponse): void {
  if (!isSignInPath(config.url)) return;
  const tokens = readTokenPair(headers);
  if (!tokens) return;
  const store = () => storeSession({ ...tokens, signInDetailsJson: null });
  const { onTokens } = config as ApiRequest;
  if (onTokens) onTokens(store);
  else store();
}

function handleResponse(response: AxiosResponse): AxiosResponse {
  updateServerClockOffset(response);
  throwIfSessionEnded(response.config);
  storeSignInTokens(response);
  return response;
}

/** Sets up what the HTTP client does before each request and after each response. Call this once. */
export function addInterceptors(): void {
  http.interceptors.request.use(addSessionAndHeadersToRequest);
  // Do not merge these two steps: `retryOrRejectRequest` gets only errors from earlier steps, and it
  // must get the errors of `rejectInvalidResponse`.
  http.interceptors.response.use(rejectInvalidResponse);
  http.interceptors.response.use(handleResponse, retryOrRejectRequest);
}
