import {
  AxiosHeaders,
  isAxiosError,
  type AxiosError,
  type InternalAxiosRequestConfig,
} from 'axios';

export interface ApiErrorBody {
  message?: string;
  code?: number;
  /** A text for the user, which the app shows instead of `message`. */
  toast?: string;
  error?: unknown;
  /** Further data about the error, such as the token that cancels the deletion of an account. */
  extra?: Record<string, unknown>;
}

/** A failed request. `response` is undefined after a timeout or a network error. */
export type ApiFailure = AxiosError<ApiErrorBody | undefined>;

export const isApiFailure = (error: unknown): error is ApiFailure => isAxiosError(error);

/**
 * Removes the tokens and texts that were sent with a failed request, because callers log failures.
 */
export function removeRequestData(failure: ApiFailure): void {
  const config: InternalAxiosRequestConfig = {
    url: failure.config?.url,
    method: failure.config?.method,
    headers: new AxiosHeaders(),
  };
  failure.config = config;
  delete failure.request;
  delete failure.event;
  if (failure.response) failure.response = { ...failure.response, config, request: undefined };
}
