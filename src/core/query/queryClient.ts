import {
  onlineManager,
  QueryClient,
  type DefaultError,
  type FetchQueryOptions,
  type QueryKey,
} from '@tanstack/react-query';
import { PERMANENT_ERROR_STATUSES } from '../api/permanentErrorStatuses';
import { toObjectOrEmpty } from '../app/json';

const MAX_RETRIES = 3;

const isTimeout = (error: unknown): boolean => toObjectOrEmpty(error).code === 'ECONNABORTED';

/**
 * Whether a retry is useless. Do not use `isRejectedByServer` here: browsers would then have to
 * download the HTTP client before they can show the first page.
 */
function isPermanentError(error: unknown): boolean {
  const { status } = toObjectOrEmpty(toObjectOrEmpty(error).response);
  return PERMANENT_ERROR_STATUSES.some((permanent) => permanent === status);
}

function shouldRetry(failureCount: number, error: unknown): boolean {
  // A timeout already took a minute, so let the user decide whether to retry.
  if (isTimeout(error) || isPermanentError(error)) return false;
  return failureCount < MAX_RETRIES;
}

class AppQueryClient extends QueryClient {
  /**
   * Fetches data, by default without retries, so that the caller gets an error immediately. The
   * default `retry` option below is meant for hooks. `prefetchQuery` and `ensureQueryData` call
   * this function, so they do not retry either.
   */
  override fetchQuery<
    QueryFnData,
    QueryError = DefaultError,
    Data = QueryFnData,
    Key extends QueryKey = QueryKey,
    PageParam = never,
  >(options: FetchQueryOptions<QueryFnData, QueryError, Data, Key, PageParam>): Promise<Data> {
    return super.fetchQuery({ retry: false, ...options });
  }
}

/**
 * The cache of server data. While the device is offline, requests fail immediately instead of
 * waiting, so that screens show the same error as after other failures.
 */
export const queryClient = new AppQueryClient({
  defaultOptions: {
    queries: {
      networkMode: 'always',
      // With this network mode, the library would not refetch by default.
      refetchOnReconnect: true,
      retry: shouldRetry,
      // While the device is offline, retries fail anyway, so do not delay the error. Do not check
      // this in `shouldRetry`, because queries with their own `retry` option do not call it.
      retryDelay: (failureCount) => (onlineManager.isOnline() ? 1000 * 2 ** failureCount : 0),
    },
    mutations: { networkMode: 'always' },
  },
});
