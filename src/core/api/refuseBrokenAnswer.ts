import { AxiosError, type AxiosResponse } from 'axios';
import { toFields } from '../app/json';
import type { ApiRequest } from './types';

/** How web pages begin, and JSON, which reaches this as a text only when it was cut off. */
const PAGE_OR_CUT_OFF_JSON = /^\s*[<{[]/;

/**
 * A hotel's Wi-Fi answers everything with its own sign-in page, and a bad line cuts answers in half
 * or leaves nothing of them. All come with a status that says all is well, but of what was asked
 * nobody knows: an order may be paid for.
 */
export function refuseBrokenAnswer(response: AxiosResponse<unknown>): AxiosResponse {
  const { config, data } = response;
  const { needs } = config as ApiRequest;
  const isBroken = typeof data === 'string' && PAGE_OR_CUT_OFF_JSON.test(data);
  if (!isBroken && (!needs || toFields(data)[needs])) return response;
  throw new AxiosError('No answer of the server', AxiosError.ERR_NETWORK, config);
}
