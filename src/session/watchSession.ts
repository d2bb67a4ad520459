import { onSessionExpired } from '@/core/api';
import { i18n } from '@/core/i18n';
import { watchNetworkAndFocus } from '@/core/query';
import { onStorageFull } from '@/core/state';
import { toast } from '@/platform/toast';
import { watchSessionOfOtherTabs } from './otherTabs';
import { logoutSession } from './signOut/logoutSession';

/**
 * Starts the handlers for the whole run of the app: they sign the user out when the session expires
 * or ends in another tab, and react to the network and to a full storage. Called once, at start-up.
 */
export function watchSession(): void {
  // This event means that the server will never refresh the tokens again.
  onSessionExpired(() => logoutSession());
  watchSessionOfOtherTabs();
  watchNetworkAndFocus();
  onStorageFull(() =>
    toast.error(i18n.t('存储空间已满，新的更改在重启后可能丢失'), { id: 'storage-full' }),
  );
}
