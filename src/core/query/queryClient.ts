import {
  onlineManager,
  QueryClient,
  type DefaultError,
  type FetchQueryOptions,
  type QueryKey,
} from '@tanstack/react-query';
import { isRejectedByServer, PERMANENT_ERROR_STATUSES } from '../api/failures';
import { toObjectOrEmpty } from '../app/json';

const MAX_RETRIES = 3;

const isTimeout = (error: unknown): boolean => toObjectOrEmpty(error).code === 'ECONNABORTED';

function shouldRetry(failureCount: number, error: unknown): boolean {
  // A timeout already took a minute, so let the user decide whether to retry.
  if (isTimeout(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES)) return false;
  return failureCount < MAX_RETRIES;
}

class AppQueryClient extends QueryClient {
  /**
   * Fetches data without retries by default, so that the caller gets an error immediately. The
   * retries that are set below only apply to hooks such as `useQuery`.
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
 * The cache of server data. While the device is offline, queries fail immediately instead of
 * waiting, so that screens show the same error as after other failures. When the device is online
 * again, the queries are fetched again.
 */
export const queryClient = new AppQueryClient({
  defaultOptions: {
    queries: {
      networkMode: 'always',
      // With this network mode, the library would not refetch by default.
      refetchOnReconnect: true,
      retry: shouldRetry,
      // While the device is offline, retries fail anyway, so do not delay the error. Do not check
      // this in `shouldRetry`, which some queries replace by their own number of retries.
      retryDelay: (failureCount) => (onlineManager.isOnline() ? 1000 * 2 ** failureCount : 0),
    },
  },
});
