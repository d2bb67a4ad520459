import { WITHOUT_ERROR_TOASTS, type ApiRequestOptions } from '@/core/api';

/** Options for requests that are retried automatically: no error toasts, and a short timeout. */
export const BACKGROUND_REQUEST_OPTIONS: ApiRequestOptions = {
  ...WITHOUT_ERROR_TOASTS,
  timeout: 15_000,
};
