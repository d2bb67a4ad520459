import { QUIETLY } from '@/core/api';
import { queryClient, queryKeys } from '@/core/query';
import { clearCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import {
  communityKeys,
  communityPrefix,
  getCharacterPosts,
  getCommunity,
  getCommunityComments,
  getCommunityPost,
  type CommunityInfo,
} from '../api';
import { updatePost } from '../data/updatePost';
import { notifyJobFailed } from './notifyJobFailed';

/** Waits, and rejects when nobody needs the result any more. */
export type Wait = <T>(reading: Promise<T>) => Promise<T>;

/** What a generation costs, and what a failed one gives back, shows in the wallet. */
export const reloadBalance = () =>
  queryClient.invalidateQueries({ queryKey: [queryKeys.assets] }).catch(() => undefined);

const onePage = <Page>(page: Page) => ({ pages: [page], pageParams: [undefined] });

/** Looks once whether a generation has ended, and shows what it has made. */
export async function followJob(job: CommunityJob, wait: Wait): Promise<void> {
  const { profileId, roleId, botId, target, postId = '', startedAt } = job;
  const prefix = communityPrefix(job);
  const infoKey = communityKeys.info(prefix);
  const getKnownSettings = () => queryClient.getQueryData<CommunityInfo>(infoKey)?.settings;

  const settingsBefore = getKnownSettings();
  const info = await wait(getCommunity(botId, QUIETLY));
  const isRunning = info.status === 'GENERATING';
  const isGood = info.status === 'IDLE';

  if (target === 'feed' && isGood) {
    // After a restart nobody knows whether it was posts or the comments of one that were made.
    void queryClient.invalidateQueries({ queryKey: communityKeys.allPosts(prefix) });
    // The role may be among those who have posted, and its page open.
    void queryClient.invalidateQueries({ queryKey: communityKeys.characterPosts(prefix) });
    // First, because the feed is read as soon as the info says that it is ready.
    await wait(
      queryClient.invalidateQueries({ queryKey: communityKeys.posts(prefix), exact: true }),
    );
  }
  if (target !== 'comments' || !isRunning) {
    const settings = getKnownSettings();
    // A switch that was turned during the reading is newer than what was read.
    const isNewer = settings && settings !== settingsBefore;
    queryClient.setQueryData(infoKey, isNewer ? { ...info, settings } : info);
  }
  if (isRunning) return;

  if (isGood && target === 'comments') {
    const [page, post] = await wait(
      Promise.all([
        getCommunityComments(botId, roleId, postId, undefined, QUIETLY),
        getCommunityPost(botId, roleId, postId, QUIETLY),
      ]),
    );
    queryClient.setQueryData(communityKeys.comments(prefix, postId), onePage(page));
    const { commentCount, displayCommentCount } = post;
    updatePost(queryClient, prefix, postId, { commentCount, displayCommentCount });
  }
  if (isGood && target === 'author') {
    const page = await wait(getCharacterPosts(botId, roleId, undefined, QUIETLY));
    queryClient.setQueryData(communityKeys.characterPosts(prefix), onePage(page));
    void queryClient.invalidateQueries({ queryKey: communityKeys.posts(prefix) });
  }
  clearCommunityJob(profileId, roleId, botId, target, startedAt);
  void reloadBalance();
  if (!isGood) notifyJobFailed(target);
}
