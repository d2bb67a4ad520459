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
export interface ApiRequestOptions extends AxiosRequestConfig, ErrorOptions {}

/** A request on its way, with what the client notes on it. */
export interface ApiRequest extends InternalAxiosRequestConfig, ErrorOptions {
  /** It was sent again with a fresh token. */
  isResent?: boolean;
  /** How often it was sent again because no reply came. */
  retries?: number;
  /** When it left, by this device's clock. */
  sentAt?: number;
  /** The session that it belongs to. */
  sessionGeneration?: number;
}
