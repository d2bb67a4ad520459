import { WITHOUT_ERROR_TOASTS, type ApiRequestOptions } from '@/core/api';

/** Options for requests that are retried automatically: no error toasts, and a short timeout. */
export const AUTO_RETRIED_REQUEST_OPTIONS: ApiRequestOptions = {
  ...WITHOUT_ERROR_TOASTS,
  timeout: 15_000,
};
