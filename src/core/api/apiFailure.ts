import {
  AxiosHeaders,
  isAxiosError,
  type AxiosError,
  type InternalAxiosRequestConfig,
} from 'axios';

/** What the backend says about a failure. */
export interface ApiErrorBody {
  message?: string;
  code?: number;
  /** A text for the user, which goes before the message. */
  toast?: string;
  error?: unknown;
  /** What the app needs to go on after a refusal. */
  extra?: Record<string, unknown>;
}

/** A request that failed. Without a reply it has no `response`. */
export type ApiFailure = AxiosError<ApiErrorBody | undefined>;

export const isApiFailure = (error: unknown): error is ApiFailure => isAxiosError(error);

/** Callers log failures, so none may still hold the tokens and texts that were sent with it. */
export function forgetRequest(failure: ApiFailure): void {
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
