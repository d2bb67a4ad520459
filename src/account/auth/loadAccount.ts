import { initSdks, updateAdjustInfo } from '@/core/attribution';
import { prefetchLimitedCheckinCampaigns } from '@/core/campaigns';
import { getUserId, profileQuery, sendOpenScreen } from '@/core/profile';
import { queryClient } from '@/core/query';
import { runSilentProductionHotUpdateOnce } from '@/core/updates';
import type { UserProfile } from '@/model';
import { creatorAccountQuery } from '@/roles';
import { migrateLocalDataToServer, shouldMigrateData } from '../afterSignIn/legacyDataMigration';
import { isSessionExpiredError } from './failures';
import { updateContactsFromServer } from './sessionContacts';

/** Options to skip steps of `loadAccount`, or to delete roles. All are off by default. */
export interface LoadAccountOptions {
  /** Keeps the profile of an early app version on this device, instead of uploading it. */
  skipMigrate?: boolean;
  /** Leaves the roles (AI characters) on this device as they are. */
  skipInitContacts?: boolean;
  /** Deletes the roles that exist only on this device. */
  discardOrphanLocalContacts?: boolean;
}

function startAnalytics(): void {
  // Ignore a failure, because the server needs this request only for statistics.
  sendOpenScreen().catch(() => undefined);
  initSdks();
  void updateAdjustInfo();
}

/**
 * Fetches the profile. Resolves to undefined after a temporary error, because screens fetch the
 * profile again. Rejects if the session has ended.
 */
async function fetchProfile(): Promise<UserProfile | undefined> {
  try {
    return await queryClient.fetchQuery(profileQuery);
  } catch (error) {
    if (isSessionExpiredError(error)) throw error;
    return undefined;
  }
}

/**
 * Fetches data that other screens will need, and installs an update of the app. Beta testers get no
 * automatic updates, so an undefined `profile` also prevents the update: the user may be a tester.
 */
function startBackgroundTasks(profile: UserProfile | undefined): void {
  void prefetchLimitedCheckinCampaigns();
  void queryClient.prefetchQuery(creatorAccountQuery);
  void runSilentProductionHotUpdateOnce({ isBetaUser: profile?.isBetaUser });
}

/**
 * Loads the profile and the roles of the signed-in account, and starts analytics and background
 * tasks. Rejects if the roles cannot be loaded. Stops early if the session ends, which aborts
 * `signal`.
 */
export async function loadAccount(
  { skipMigrate, skipInitContacts, discardOrphanLocalContacts = false }: LoadAccountOptions,
  signal: AbortSignal,
): Promise<void> {
  startAnalytics();
  const profile = await fetchProfile();
  if (signal.aborted) return;
  startBackgroundTasks(profile);
  if (profile && !skipMigrate && shouldMigrateData(profile)) {
    await migrateLocalDataToServer(profile);
    if (signal.aborted) return;
    // Fetch the profile again, so that screens show the migrated data.
    await fetchProfile();
  }
  if (skipInitContacts) return;
  const accountId = profile?.id || getUserId();
  if (!accountId) throw new Error('The id of the account is unknown');
  await updateContactsFromServer(accountId, { discardOrphans: discardOrphanLocalContacts, signal });
}
