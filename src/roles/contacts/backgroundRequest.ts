import { QUIETLY, type ApiRequestOptions } from '@/core/api';

/** For what is tried again by itself: a failure is no news, and a dead line is soon given up. */
export const IN_THE_BACKGROUND: ApiRequestOptions = { ...QUIETLY, timeout: 15_000 };
