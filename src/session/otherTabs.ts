import { giveUpSession, usesSession } from '@/core/api/tokens';
import { API_STORAGES } from '@/core/app';
import { STORAGE_KEYS } from '@/core/state';
import { watchOtherTabs } from '@/platform/storage';

/**
 * Ends the session in this tab when another one signs out, or signs somebody else in. What this
 * tab still asks of the server would otherwise go out under the new account.
 */
export const followOtherTabs = (): (() => void) =>
  watchOtherTabs(({ key, oldValue, newValue }) => {
    const isSignedOut = key === API_STORAGES.ACCESS_TOKEN && newValue === null;
    const isOtherUser = key === STORAGE_KEYS.USER_ID && oldValue !== null;
    if (usesSession() && (isSignedOut || isOtherUser)) giveUpSession();
  });
