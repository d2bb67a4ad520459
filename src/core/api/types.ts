import type { AxiosRequestConfig, InternalAxiosRequestConfig } from 'axios';

export type ApiEnvironment = 'test' | 'beta' | 'prod';

interface ErrorToastOptions {
  /** Whether to hide the error toast for HTTP 400 and 429. */
  hideError?: boolean;
  hideErrorStatuses?: number[];
  /**
   * Whether to hide the error toast for HTTP 410, and to mark the response with
   * `hasDeletedOnServer`.
   */
  hideErrorOnDeleted?: boolean;
}

export interface ApiRequestOptions extends AxiosRequestConfig, ErrorToastOptions {
  /** Whether the request is idempotent, so that it can be retried safely. */
  isRepeatable?: boolean;
  /**
   * A field that the response must have, such as an order's id. If the field is missing or empty,
   * the request fails. Do not name a field that can be 0 or false.
   */
  needs?: string;
  /**
   * Called with a function that stores the tokens of a sign-in, so that the caller decides when to
   * store them. By default, they are stored immediately.
   */
  onTokens?: (storeThem: () => void) => void;
}

/** A request in flight, with the client's own data about it. */
export interface ApiRequest
  extends
    InternalAxiosRequestConfig,
    ErrorToastOptions,
    Pick<ApiRequestOptions, 'isRepeatable' | 'needs' | 'onTokens'> {
  /** Whether the tokens were refreshed because of this request, which happens only once. */
  hasTriedTokenRefresh?: boolean;
  /** How often the request was retried because no response arrived. */
  retryCount?: number;
  /** When the request was sent, by this device's clock. */
  sentAt?: number;
  /** Aborted when the session that sent the request ends. Missing for sign-in requests. */
  session?: AbortSignal;
}
