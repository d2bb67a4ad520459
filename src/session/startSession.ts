import { onSessionExpired } from '@/core/api';
import { i18n } from '@/core/i18n';
import { followNetwork } from '@/core/query';
import { onStorageFull } from '@/core/state';
import { toast } from '@/platform/toast';
import { followOtherTabs } from './otherTabs';
import { logoutSession } from './signOut/logoutSession';

/** Called once at start-up: from then on a session ends when it has to, and says what it lacks. */
export function startSession(): void {
  // Tokens that cannot be renewed end it.
  onSessionExpired(() => logoutSession());
  followOtherTabs();
  followNetwork();
  onStorageFull(() =>
    toast.error(i18n.t('存储空间已满，新的更改在重启后可能丢失'), { id: 'storage-full' }),
  );
}
