import { WITHOUT_ERROR_TOASTS, type ApiRequestOptions } from '@/core/api';

/** For requests that are retried automatically: no error messages, and a short timeout. */
export const IN_THE_BACKGROUND: ApiRequestOptions = { ...WITHOUT_ERROR_TOASTS, timeout: 15_000 };
