import type { CommunityDraft, CommunityJob, CommunitySettings } from '@/model';
import { tabMemory } from '@/platform/tab-memory';
import { accountAtom, store } from './accountState';
import { persistedAtom } from './persistedAtom';
import { STORAGE_KEYS } from './storageKeys';

export const DEFAULT_COMMUNITY_SETTINGS: CommunitySettings = {
  autoGenerateComments: false,
  aiUsageAcknowledged: false,
};

export const communitySettingsAtom = persistedAtom(
  STORAGE_KEYS.COMMUNITY_SETTINGS,
  DEFAULT_COMMUNITY_SETTINGS,
);
/** Keyed by the user's profile id (or "guest"), ":" and the role's id. */
export const communityDraftsAtom = persistedAtom<Record<string, CommunityDraft>>(
  STORAGE_KEYS.COMMUNITY_DRAFTS,
  {},
);
export const activeCommunityRoleIdAtom = accountAtom<string | null>(null);
/** A reload in the middle of a post comes back to it. */
const ACTIVE_ROLE = 'community_role';
store.set(activeCommunityRoleIdAtom, tabMemory.get(ACTIVE_ROLE));
store.sub(activeCommunityRoleIdAtom, () =>
  tabMemory.set(ACTIVE_ROLE, store.get(activeCommunityRoleIdAtom)),
);
export const communityJobsAtom = accountAtom<CommunityJob[]>([]);

type JobKey = Pick<CommunityJob, 'profileId' | 'roleId' | 'botId' | 'target'>;

const hasSameKey = (a: JobKey, b: JobKey) =>
  a.profileId === b.profileId &&
  a.roleId === b.roleId &&
  a.botId === b.botId &&
  a.target === b.target;

/** There is one job for each key; comments of another post replace it and restart its clock. */
export function watchCommunityJob(job: Omit<CommunityJob, 'startedAt'>): void {
  store.set(communityJobsAtom, (jobs) => {
    const old = jobs.find((known) => hasSameKey(known, job));
    const goesOn = old && (job.target !== 'comments' || old.postId === job.postId);
    const watched = { ...job, startedAt: goesOn ? old.startedAt : Date.now() };
    return old ? jobs.map((known) => (known === old ? watched : known)) : [...jobs, watched];
  });
}

/** With a start time, a job that was started again meanwhile is left alone. */
export function clearCommunityJob(
  profileId: string,
  roleId: string,
  botId: string,
  target: CommunityJob['target'],
  startedAt?: number,
): void {
  const key = { profileId, roleId, botId, target };
  store.set(communityJobsAtom, (jobs) =>
    jobs.filter(
      (job) => !hasSameKey(job, key) || (startedAt !== undefined && job.startedAt !== startedAt),
    ),
  );
}

export function setActiveCommunityRoleId(roleId: string | null): void {
  store.set(activeCommunityRoleIdAtom, roleId);
}
