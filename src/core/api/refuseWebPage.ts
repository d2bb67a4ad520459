import { AxiosError, type AxiosResponse } from 'axios';

/**
 * A hotel's Wi-Fi answers everything with its own sign-in page, and with a status that says all is
 * well. The server has heard nothing then: what was deleted or edited has yet to reach it.
 */
export function refuseWebPage(response: AxiosResponse<unknown>): AxiosResponse {
  const { config, data } = response;
  if (typeof data !== 'string' || !data.trimStart().startsWith('<')) return response;
  throw new AxiosError('A web page came instead', AxiosError.ERR_NETWORK, config);
}
