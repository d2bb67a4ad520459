import type {
  CommunityJob,
  CommunityPostDraft,
  CommunitySettings,
  PostOrCommentGeneration,
} from '@/model';
import { browserTabStorage } from '@/platform/tab-storage';
import { atomStore, createAtomResetOnSignOut } from './accountState';
import { createPersistedAtom } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';

export const DEFAULT_COMMUNITY_SETTINGS: CommunitySettings = {
  autoGenerateComments: false,
  aiUsageAcknowledged: false,
};

export const communitySettingsAtom = createPersistedAtom(
  STORAGE_KEYS.COMMUNITY_SETTINGS,
  DEFAULT_COMMUNITY_SETTINGS,
);
/** Drafts of community posts, keyed by `userId:roleId`. */
export const communityDraftsAtom = createPersistedAtom<Record<string, CommunityPostDraft>>(
  STORAGE_KEYS.COMMUNITY_DRAFTS,
  {},
);
export const activeCommunityRoleIdAtom = createAtomResetOnSignOut<string | null>(null);
// Keep the id of the open role until the browser tab is closed, so that the user still sees the
// same role's posts after reloading the page.
const VIEWED_COMMUNITY_ROLE_ID_KEY = 'community_role';
atomStore.set(activeCommunityRoleIdAtom, browserTabStorage.get(VIEWED_COMMUNITY_ROLE_ID_KEY));
atomStore.sub(activeCommunityRoleIdAtom, () =>
  browserTabStorage.set(VIEWED_COMMUNITY_ROLE_ID_KEY, atomStore.get(activeCommunityRoleIdAtom)),
);
export const communityJobsAtom = createAtomResetOnSignOut<CommunityJob[]>([]);

type CommunityJobKey = Pick<CommunityJob, 'profileId' | 'roleId' | 'botId' | 'target'>;

const isSameCommunityJob = (a: CommunityJobKey, b: CommunityJobKey) =>
  a.profileId === b.profileId &&
  a.roleId === b.roleId &&
  a.botId === b.botId &&
  a.target === b.target;

/**
 * Starts polling the server for posts or comments that the AI is generating. Replaces the role's
 * earlier job with the same `target`.
 */
export function watchCommunityJob(job: PostOrCommentGeneration): void {
  atomStore.set(communityJobsAtom, (jobs) => {
    const oldJob = jobs.find((other) => isSameCommunityJob(other, job));
    const isSameJob = oldJob && (job.target !== 'comments' || oldJob.postId === job.postId);
    const newJob = { ...job, startedAt: isSameJob ? oldJob.startedAt : Date.now() };
    if (!oldJob) return [...jobs, newJob];
    return jobs.map((other) => (other === oldJob ? newJob : other));
  });
}

/** Removes a job. Pass `startedAt` to keep the job if it was restarted in the meantime. */
export function clearCommunityJob(
  profileId: string,
  roleId: string,
  botId: string,
  target: CommunityJob['target'],
  startedAt?: number,
): void {
  const key = { profileId, roleId, botId, target };
  atomStore.set(communityJobsAtom, (jobs) =>
    jobs.filter(
      (job) =>
        !isSameCommunityJob(job, key) || (startedAt !== undefined && job.startedAt !== startedAt),
    ),
  );
}

export function setActiveCommunityRoleId(roleId: string | null): void {
  atomStore.set(activeCommunityRoleIdAtom, roleId);
}
