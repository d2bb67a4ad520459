import { WITHOUT_ERROR_TOASTS, type ApiRequestOptions } from '@/core/api';

export const AUTO_RETRIED_REQUEST_OPTIONS: ApiRequestOptions = {
  ...WITHOUT_ERROR_TOASTS,
  timeout: 15_000,
};
