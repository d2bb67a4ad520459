import { onSessionExpired } from '@/core/api';
import { i18n } from '@/core/i18n';
import { watchNetworkAndFocus } from '@/core/query';
import { onStorageFull } from '@/core/state';
import { toast } from '@/platform/toast';
import { followSessionOfOtherTabs } from './otherTabs';
import { logoutSession } from './signOut/logoutSession';

/**
 * Called once at start-up. Ends the session when necessary, and reacts to the network and to a full
 * storage.
 */
export function watchSession(): void {
  // If the tokens cannot be refreshed, the session has expired.
  onSessionExpired(() => logoutSession());
  followSessionOfOtherTabs();
  watchNetworkAndFocus();
  onStorageFull(() =>
    toast.error(i18n.t('存储空间已满，新的更改在重启后可能丢失'), { id: 'storage-full' }),
  );
}
