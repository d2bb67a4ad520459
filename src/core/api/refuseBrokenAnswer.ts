import { AxiosError, type AxiosResponse } from 'axios';
import { toFields } from '../app/json';
import type { ApiRequest } from './types';

/** How a web page begins, and what is read as JSON while it is whole. */
const NO_PLAIN_TEXT = /^\s*[<{[]/;

/**
 * A hotel's Wi-Fi answers everything with its own sign-in page, and a bad line cuts answers in half
 * or leaves nothing of them. All come with a status that says all is well, but of what was asked
 * nobody knows: an order may be paid for.
 */
export function refuseBrokenAnswer(response: AxiosResponse<unknown>): AxiosResponse {
  const { config, data } = response;
  const { needs } = config as ApiRequest;
  const isCutOff = typeof data === 'string' && NO_PLAIN_TEXT.test(data);
  if (!isCutOff && (!needs || toFields(data)[needs])) return response;
  throw new AxiosError('No answer of the server', AxiosError.ERR_NETWORK, config);
}
