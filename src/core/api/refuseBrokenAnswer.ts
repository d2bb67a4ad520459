import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios';

/** How a web page begins, and what is read as JSON while it is whole. */
const NO_PLAIN_TEXT = /^\s*[<{[]/;

/** Nobody knows what became of the request, as after a broken line. */
export const noAnswer = (config?: InternalAxiosRequestConfig): AxiosError =>
  new AxiosError('No answer of the server', AxiosError.ERR_NETWORK, config);

/**
 * A hotel's Wi-Fi answers everything with its own sign-in page, and a bad line cuts answers in half.
 * Both come with a status that says all is well, but of what was asked nobody knows.
 */
export function refuseBrokenAnswer(response: AxiosResponse<unknown>): AxiosResponse {
  const { config, data } = response;
  if (typeof data !== 'string' || !NO_PLAIN_TEXT.test(data)) return response;
  throw noAnswer(config);
}
