import type { AxiosRequestConfig, InternalAxiosRequestConfig } from 'axios';

export type ApiEnvironment = 'test' | 'beta' | 'prod';

interface ErrorToastOptions {
  /** Shows no toast for HTTP 400 and 429. */
  hideError?: boolean;
  /** HTTP statuses for which no toast is shown. */
  hideErrorStatuses?: number[];
  /** Shows no toast for HTTP 410, and marks its response with `hasDeletedOnServer`. */
  hideErrorOnDeleted?: boolean;
}

/** Options of a request, in addition to those of the HTTP client. */
export interface ApiRequestOptions extends AxiosRequestConfig, ErrorToastOptions {
  /** The request is idempotent, so it can be retried without harm. */
  isRepeatable?: boolean;
  /** A field that the response must have, such as an order's id. Without it, the request fails. */
  needs?: string;
  /**
   * Called with a function that stores the tokens of a sign-in, so that the caller decides when to
   * do so. By default, they are stored immediately.
   */
  onTokens?: (storeThem: () => void) => void;
}

/** A request in flight, with the client's own data about it. */
export interface ApiRequest
  extends
    InternalAxiosRequestConfig,
    ErrorToastOptions,
    Pick<ApiRequestOptions, 'isRepeatable' | 'needs' | 'onTokens'> {
  /** Whether the request was sent again with a new access token. */
  isResent?: boolean;
  /** How often the request was retried because no response arrived. */
  retryCount?: number;
  /** When the request was sent, by this device's clock. */
  sentAt?: number;
  /** Aborted when the session that sent the request ends. Missing for sign-in requests. */
  session?: AbortSignal;
}
