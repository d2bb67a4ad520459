import { isApiFailure, type ApiRequestOptions } from '@/core/api';

/** Nobody waits for what runs in the background, so its failures show no toast. */
export const QUIETLY: ApiRequestOptions = {
  hideErrorStatuses: Array.from({ length: 200 }, (_, i) => 400 + i),
};

/** Answers that an edit, a deletion or a look at a job would get again. */
export const FINAL_ANSWERS = [400, 403, 404, 410, 413, 422];

/**
 * Whether the server has looked at the request and will not have it. Everything else passes, like
 * a time-out or a server that is down, and the same request may succeed later.
 */
export const isRefused = (error: unknown, statuses = [400, 413, 422]): boolean =>
  isApiFailure(error) && statuses.includes(error.response?.status ?? 0);
