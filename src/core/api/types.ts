import type { AxiosRequestConfig, InternalAxiosRequestConfig } from 'axios';

export type ApiEnvironment = 'test' | 'beta' | 'prod';

interface ErrorOptions {
  /** HTTP 400 and 429 show no toast. */
  hideError?: boolean;
  /** HTTP statuses that show no toast. */
  hideErrorStatuses?: number[];
  /** HTTP 410 shows no toast and rejects with a response marked `hasDeletedOnServer`. */
  hideErrorOnDeleted?: boolean;
}

/** What a caller may ask for, besides the HTTP client's own options. */
export interface ApiRequestOptions extends AxiosRequestConfig, ErrorOptions {
  /** It says how something shall be, or bears a key: hearing it twice changes nothing. */
  isRepeatable?: boolean;
  /** The field that the caller goes on with, such as an order's id. An answer without it is none. */
  needs?: string;
  /** Gets what stores the tokens of a sign-in, which are stored at once otherwise. */
  onTokens?: (storeThem: () => void) => void;
}

/** A request on its way, with what the client notes on it. */
export interface ApiRequest
  extends
    InternalAxiosRequestConfig,
    ErrorOptions,
    Pick<ApiRequestOptions, 'isRepeatable' | 'needs' | 'onTokens'> {
  /** It was sent again with a fresh token. */
  isResent?: boolean;
  /** How often it was sent again because no reply came. */
  retries?: number;
  /** When it left, by this device's clock. */
  sentAt?: number;
  /** Aborted when the session that sent the request ends. Missing for requests of the sign-in. */
  session?: AbortSignal;
}
