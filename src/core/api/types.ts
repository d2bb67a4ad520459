import type { AxiosRequestConfig, InternalAxiosRequestConfig } from 'axios';

export type ApiEnvironment = 'test' | 'beta' | 'prod';

interface ErrorToastOptions {
  /** The HTTP statuses for which the API client shows no error toast. */
  hideErrorStatuses?: number[];
  /** The same as `hideErrorStatuses: [400, 429]`. */
  hideError?: boolean;
  /** Whether to hide the error toast if the record was deleted on the server (HTTP 410). */
  hideErrorOnDeleted?: boolean;
}

export interface ApiRequestOptions extends AxiosRequestConfig, ErrorToastOptions {
  /** Whether the request is idempotent, so that it can be retried safely. */
  isRepeatable?: boolean;
  /**
   * The name of a field that the response must have, such as "id". If the field is missing, the
   * request fails. The values 0, false and "" count as missing.
   */
  needs?: string;
  /**
   * Lets the caller store the tokens of a successful sign-in later, by calling `storeThem`. Without
   * this callback, the tokens are stored immediately.
   */
  onTokens?: (storeThem: () => void) => void;
}

/** A request of the HTTP library (axios), with the fields that the app's API client adds. */
export interface ApiRequest
  extends
    InternalAxiosRequestConfig,
    ErrorToastOptions,
    Pick<ApiRequestOptions, 'isRepeatable' | 'needs' | 'onTokens'> {
  /**
   * Whether the app has already refreshed the tokens for this request. If the server then refuses
   * the request again, the request fails.
   */
  hasTriedTokenRefresh?: boolean;
  /** How many times the request was retried because no response arrived. */
  retryCount?: number;
  /** When the request was sent, by this device's clock. */
  sentAt?: number;
  /** Aborted when the session that sent the request ends. Missing for sign-in requests. */
  session?: AbortSignal;
}
