import { endSessionInThisBrowserTab, isThisBrowserTabSignedIn } from '@/core/api/tabSession';
import { API_STORAGES } from '@/core/app';
import { STORAGE_KEYS } from '@/core/state';
import { onStorageChangeInOtherTab } from '@/platform/storage';

/**
 * Ends the session in this tab when another tab signs out or signs in another user. Otherwise,
 * pending requests of this tab would be sent with the new user's tokens.
 */
export const watchSessionOfOtherTabs = (): (() => void) =>
  onStorageChangeInOtherTab(({ key, oldValue, newValue }) => {
    const isSignedOut = key === API_STORAGES.ACCESS_TOKEN && newValue === null;
    const isOtherUser = key === STORAGE_KEYS.USER_ID && oldValue !== null;
    if (isThisBrowserTabSignedIn() && (isSignedOut || isOtherUser)) endSessionInThisBrowserTab();
  });
