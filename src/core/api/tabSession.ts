import { storageAccess } from '@/platform/storage';
import { abortAllRunningTasksOfSession } from '../events/signals';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';

/*
 * All tabs of a browser share the stored tokens. If one tab signs in or out, the others must not
 * use the tokens that are stored now, because these may belong to another user.
 */

/**
 * Whether another tab of this browser has signed in or out. The stored session then belongs to the
 * other tab, so this tab must neither use nor change it.
 */
export const isSessionInOtherBrowserTab = (): boolean => !storageAccess.canWrite;

/**
 * Whether this tab is signed in. Does not use the stored tokens, because another tab may have
 * replaced them.
 */
export const isThisBrowserTabSignedIn = (): boolean =>
  !!defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY];

/**
 * Ends the session in this tab until the page is reloaded. Call this when another tab has signed in
 * or out.
 */
export function endSessionInThisBrowserTab(): void {
  // The stored tokens now belong to another session. With `canWrite` set to false, this tab ignores
  // these tokens, and writes nothing to the storage.
  storageAccess.canWrite = false;
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  delete defaultHeaders[USER_ID_HEADER];
  abortAllRunningTasksOfSession();
}
