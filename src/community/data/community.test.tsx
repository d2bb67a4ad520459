import { act, renderHook, waitFor } from '@testing-library/react-native';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import {
  atomStore,
  chargePopupAtom,
  communityJobsAtom,
  setActiveCommunityRoleId,
} from '@/core/state';
import { toast } from '@/platform/toast';
import {
  CommunityTestWrapper,
  createMockServerPost,
  createNetworkError,
  createServerError,
  mockCommunityServer,
  pollCommunityJobsOnce,
  resetTestApp,
  waitForResponses,
} from './testing';
import { useCommunity } from './useCommunity';
import { useCommunityAuthor } from './useCommunityAuthor';
import { useCommunityPost } from './useCommunityPost';
import { useCommunitySettings } from './useCommunitySettings';

jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: { id: 'u1' } }) }));

const GENERATE_REQUEST = 'POST /posts/generate';
let server: ReturnType<typeof mockCommunityServer>;

beforeEach(() => {
  resetTestApp();
  server = mockCommunityServer();
  jest.mocked(toast.error).mockClear();
});
afterEach(() => queryClient.clear());

const open = async () => {
  const { result } = renderHook(useCommunity, { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.isCommunityInfoReady).toBe(true));
  return result;
};
const getPostIds = ({ allPosts }: ReturnType<typeof useCommunity>) => allPosts.map(({ id }) => id);

it('the first visit generates posts once, even if several screens are open, and shows them', async () => {
  server.state.community.status = 'UNINITIALIZED';
  server.state.community.generationPricing.postsFree.canUseFreeNow = true;
  const screens = renderHook(() => [useCommunity(), useCommunity()] as const, {
    wrapper: CommunityTestWrapper,
  });
  await waitFor(() => expect(screens.result.current[1].isRefreshing).toBe(true));
  await waitForResponses();
  expect(server.count(GENERATE_REQUEST)).toBe(1);
  expect(screens.result.current[0].space?.welcomeVisible).toBe(true);

  server.state.community.status = 'IDLE';
  await pollCommunityJobsOnce();
  await waitFor(() => expect(getPostIds(screens.result.current[0])).toEqual(['1']));
  expect(screens.result.current[0].isRefreshing).toBe(false);
  expect(screens.result.current[0].space?.welcomeVisible).toBe(true);
  act(() => screens.result.current[0].dismissWelcome('r1'));
  expect(screens.result.current[0].space?.welcomeVisible).toBe(false);
});

it.each([
  [true, 0],
  [false, 1],
])(
  'a rejected first generation (free: %s) is repeated only after the info has been loaded again',
  async (isFree, toastCount) => {
    server.state.community.status = 'UNINITIALIZED';
    server.state.community.generationPricing.postsFree.canUseFreeNow = isFree;
    server.responses[GENERATE_REQUEST] = () => Promise.reject(createServerError(402));
    const result = await open();
    await waitFor(() => expect(result.current.firstRefreshError).toBeDefined());
    await waitForResponses();
    expect(server.count(GENERATE_REQUEST)).toBe(1);
    expect(toast.error).toHaveBeenCalledTimes(toastCount);
    expect(atomStore.get(chargePopupAtom)).toBe(toastCount > 0);
    await act(() => result.current.retryCommunity());
    await waitForResponses();
    expect(server.count(GENERATE_REQUEST)).toBe(2);
  },
);

it.each([409, 500])(
  'two open screens send one request for the first posts, also if it fails with HTTP %s',
  async (status) => {
    server.state.community.status = 'UNINITIALIZED';
    server.responses[GENERATE_REQUEST] = () => Promise.reject(createServerError(status));
    const screens = renderHook(() => [useCommunity(), useCommunity()] as const, {
      wrapper: CommunityTestWrapper,
    });
    await waitFor(() => expect(server.count(GENERATE_REQUEST)).toBe(1));
    await waitForResponses();
    expect(server.count(GENERATE_REQUEST)).toBe(1);
    await act(() => screens.result.current[1].retryCommunity());
    await waitForResponses();
    expect(server.count(GENERATE_REQUEST)).toBe(2);

    // The next visit tries again.
    screens.unmount();
    await open();
    await waitForResponses();
    expect(server.count(GENERATE_REQUEST)).toBe(3);
  },
);

it('a failed request for the first posts is not repeated if only its check fails, too', async () => {
  server.state.community.status = 'UNINITIALIZED';
  const getInfo = server.responses['GET ']!;
  server.responses[GENERATE_REQUEST] = () => {
    server.responses['GET '] = () => {
      server.responses['GET '] = getInfo;
      return Promise.reject(createNetworkError());
    };
    return Promise.reject(createServerError(500));
  };
  await open();
  await pollCommunityJobsOnce();
  await waitForResponses();
  expect(server.count(GENERATE_REQUEST)).toBe(1);
});

it('two open screens do not repeat an accepted request that has led to no posts', async () => {
  server.state.community.status = 'UNINITIALIZED';
  server.responses[GENERATE_REQUEST] = () => ({});
  renderHook(() => [useCommunity(), useCommunity()] as const, { wrapper: CommunityTestWrapper });
  // The app shows this toast when it has found out that the generation has failed.
  await waitFor(() => expect(toast.error).toHaveBeenCalled());
  await waitForResponses();
  expect(server.count(GENERATE_REQUEST)).toBe(1);
});

it('the posts stay visible during a generation and after its failure', async () => {
  const result = await open();
  await waitFor(() => expect(getPostIds(result.current)).toEqual(['1']));
  await act(() =>
    Promise.all([result.current.refreshCommunity(), result.current.refreshCommunity()]),
  );
  await pollCommunityJobsOnce();
  expect(server.count(GENERATE_REQUEST)).toBe(1);
  expect(result.current).toMatchObject({ isRefreshing: true, status: 'GENERATING' });
  expect(getPostIds(result.current)).toEqual(['1']);

  server.state.community.status = 'FAILED';
  await pollCommunityJobsOnce();
  await waitFor(() => expect(result.current.isRefreshing).toBe(false));
  expect(toast.error).toHaveBeenCalledTimes(1);
  // Simulate a restart, after which the posts must be loaded again.
  queryClient.clear();
  const reopened = await open();
  await waitFor(() => expect(getPostIds(reopened.current)).toEqual(['1']));
});

it('watches a generation that was started on another device, and shows settings changed there', async () => {
  server.state.community.status = 'GENERATING';
  const result = await open();
  await waitFor(() => expect(result.current.isRefreshing).toBe(true));
  const settings = { autoRefreshBotPosts: false, autoRefreshNpcPosts: false };
  Object.assign(server.state.community, { status: 'IDLE', settings });
  await pollCommunityJobsOnce();
  await waitFor(() => expect(getPostIds(result.current)).toEqual(['1']));
  expect(result.current.communityInfo?.settings).toEqual(settings);
});

it('does not repeat an order whose response was lost, and loads the new balance', async () => {
  const result = await open();
  queryClient.setQueryData([queryKeys.assets], {});
  server.responses[GENERATE_REQUEST] = () => {
    server.state.community.status = 'GENERATING';
    return Promise.reject(createNetworkError());
  };
  await act(() => result.current.refreshCommunity());
  await act(() => result.current.refreshCommunity());
  expect(server.count(GENERATE_REQUEST)).toBe(1);
  expect(result.current.isRefreshing).toBe(true);
  expect(queryClient.getQueryState([queryKeys.assets])?.isInvalidated).toBe(true);
});

it.each(['succeeds', 'fails'])(
  'loads the posts and the balance if a failed request has started a generation, and the check %s',
  async (check) => {
    const result = await open();
    await waitFor(() => expect(getPostIds(result.current)).toEqual(['1']));
    queryClient.setQueryData([queryKeys.assets], {});
    const getInfo = server.responses['GET ']!;
    server.responses[GENERATE_REQUEST] = () => {
      server.state.posts.unshift(createMockServerPost('2'));
      if (check === 'fails') server.responses['GET '] = () => Promise.reject(createNetworkError());
      return Promise.reject(createNetworkError());
    };
    await act(() => expect(result.current.refreshCommunity()).rejects.toBeDefined());
    server.responses['GET '] = getInfo;
    await pollCommunityJobsOnce();
    await waitFor(() => expect(getPostIds(result.current)).toEqual(['2', '1']));
    expect(queryClient.getQueryState([queryKeys.assets])?.isInvalidated).toBe(true);
  },
);

it('ignores the response of a poll after the user has signed out', async () => {
  const result = await open();
  await act(() => result.current.refreshCommunity());
  await waitForResponses();
  let respond: (info: object) => void = () => undefined;
  server.responses['GET '] = () => new Promise((resolve) => (respond = resolve));
  await pollCommunityJobsOnce();
  await waitForResponses();
  abortAllRunningTasksOfSession();
  queryClient.clear();
  await act(async () => respond({ status: 'FAILED' }));
  expect(toast.error).not.toHaveBeenCalled();
  expect(atomStore.get(communityJobsAtom)).toHaveLength(1);
});

it('a role that is not on the server has no community', async () => {
  setActiveCommunityRoleId('r2');
  const { result } = renderHook(useCommunity, { wrapper: CommunityTestWrapper });
  await act(() => result.current.retryCommunity());
  expect(result.current).toMatchObject({ isError: true, isLoading: false });
  await expect(result.current.refreshCommunity()).rejects.toThrow('unavailable');
  expect(server.requests).toEqual([]);
});

it('a like shows the count from the server, and is reverted if the server rejects it', async () => {
  const result = await open();
  await waitFor(() => expect(getPostIds(result.current)).toEqual(['1']));
  const post = () => result.current.allPosts[0]!;
  const tap = () => act(() => result.current.toggleLike(post()));
  server.responses['PUT /posts/1/like'] = () => ({ likedByMe: true, likeCount: 9 });
  await tap();
  await waitFor(() => expect(post()).toMatchObject({ liked: true, likeCount: 9 }));

  server.responses['DELETE /posts/1/like'] = () => Promise.reject(createServerError(500));
  await tap();
  await waitFor(() => expect(post()).toMatchObject({ liked: true, likeCount: 9 }));
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('a rejected like restores the earlier values of each cached copy of the post', async () => {
  const feed = await open();
  await waitFor(() => expect(getPostIds(feed.current)).toEqual(['1']));
  // Give the post a higher like count on its own screen than in the feed, to distinguish the two
  // cached copies.
  server.responses['GET /posts/1'] = () => createMockServerPost('1', { likeCount: 8 });
  const { result: detail } = renderHook(() => useCommunityPost('1'), {
    wrapper: CommunityTestWrapper,
  });
  await waitFor(() => expect(detail.current.post?.likeCount).toBe(8));
  const counts = () => [feed.current.allPosts[0]!, detail.current.post!].map((p) => p.likeCount);

  let rejectRequest = () => {};
  server.responses['PUT /posts/1/like'] = () =>
    new Promise((_, reject) => (rejectRequest = () => reject(createServerError(500))));
  act(() => void feed.current.toggleLike(feed.current.allPosts[0]!));
  await waitFor(() => expect(counts()).toEqual([4, 9]));
  await act(async () => rejectRequest());
  await waitFor(() => expect(counts()).toEqual([3, 8]));

  // Like the post again, and reload its detail screen while the like request is pending. The
  // mocked server responds to the like only when the test calls `rejectRequest`.
  act(() => void feed.current.toggleLike(feed.current.allPosts[0]!));
  await waitForResponses();
  server.responses['GET /posts/1'] = () => createMockServerPost('1', { likeCount: 9 });
  await act(async () => detail.current.retry());
  await waitFor(() => expect(counts()).toEqual([4, 10]));
  await act(async () => rejectRequest());
  await waitFor(() => expect(counts()).toEqual([3, 9]));
  expect(server.count('PUT /posts/1/like')).toBe(2);
  expect(toast.error).toHaveBeenCalledTimes(2);
});

it('a page that was requested before a like does not overwrite the like', async () => {
  let respond = (_page: object) => {};
  server.responses['GET /posts'] = (_, { cursor }) =>
    cursor
      ? new Promise((resolve) => (respond = resolve))
      : { items: [createMockServerPost('1')], hasMore: true, nextCursor: 'older' };
  server.responses['PUT /posts/1/like'] = () => ({ likedByMe: true, likeCount: 4 });
  const feed = await open();
  await waitFor(() => expect(getPostIds(feed.current)).toEqual(['1']));
  act(() => void feed.current.loadMorePosts());
  await act(async () => void feed.current.toggleLike(feed.current.allPosts[0]!));
  await waitForResponses();
  await act(async () =>
    respond({ items: [createMockServerPost('2')], hasMore: false, nextCursor: null }),
  );
  await waitFor(() => expect(getPostIds(feed.current)).toEqual(['1', '2']));
  await waitForResponses();
  expect(feed.current.allPosts[0]).toMatchObject({ liked: true, likeCount: 4 });
});

it('a favorite shows immediately, and the toast appears when the server has accepted it', async () => {
  const showSuccess = jest.mocked(toast.success).mockClear();
  const result = await open();
  await waitFor(() => expect(getPostIds(result.current)).toEqual(['1']));
  const tap = () => act(() => result.current.toggleFavorite(result.current.allPosts[0]!));
  let rejectRequest = () => {};
  server.responses['PUT /posts/1/favorite'] = () =>
    new Promise((_, reject) => (rejectRequest = () => reject(createNetworkError())));
  act(() => void result.current.toggleFavorite(result.current.allPosts[0]!));
  await waitFor(() => expect(result.current.allPosts[0]?.favorited).toBe(true));
  await waitForResponses();
  await act(async () => rejectRequest());
  await waitFor(() => expect(result.current.allPosts[0]?.favorited).toBe(false));
  expect([showSuccess, toast.error].map((one) => jest.mocked(one).mock.calls.length)).toEqual([
    0, 1,
  ]);
  server.responses['PUT /posts/1/favorite'] = () => ({ favoritedByMe: true });
  await tap();
  expect(showSuccess).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(result.current.allPosts[0]?.favorited).toBe(true));
});

it('shows the post from the feed immediately, until the server reports that it is deleted', async () => {
  await open();
  await waitFor(() => expect(server.count('GET /posts')).toBe(1));
  await waitForResponses();
  let respond = (_: unknown) => {};
  server.responses['GET /posts/1'] = () => new Promise((_, reject) => (respond = reject));
  const { result } = renderHook(() => useCommunityPost('1'), { wrapper: CommunityTestWrapper });
  expect(result.current).toMatchObject({ post: { content: 'Post 1' }, isLoading: false });
  await waitForResponses();
  await act(async () => respond(createServerError(404)));
  await waitFor(() => expect(result.current.post).toBeUndefined());
  expect(result.current.isError).toBe(false);
});

it.each([
  [404, true],
  [500, false],
])('after HTTP %s for a deletion, the post counts as deleted: %s', async (status, isGone) => {
  server.responses['GET /posts/1'] = () => createMockServerPost('1');
  server.responses['PUT /posts/1/hidden'] = () => Promise.reject(createServerError(status));
  const { result } = renderHook(() => useCommunityPost('1'), { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.post).toBeDefined());
  const removal = result.current.deletePost().then(
    () => true,
    () => false,
  );
  expect(await removal).toBe(isGone);
});

it('keeps the last change of the settings if an earlier one is rejected', async () => {
  const { result } = renderHook(useCommunitySettings, { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.settings).toBeDefined());
  const bodies: unknown[] = [];
  server.responses['PATCH /settings'] = (body) => {
    bodies.push(body);
    if (bodies.length === 1) return Promise.reject(createServerError(500));
    const { settings } = server.state.community;
    Object.assign(settings, (body as { settings: object }).settings);
    return { ...server.state.community, settings: { ...settings } };
  };
  await act(async () => {
    const first = result.current.updateSettings({ autoRefreshBotPosts: false });
    const second = result.current.updateSettings({ autoRefreshNpcPosts: false });
    await expect(first).rejects.toBeDefined();
    await second;
  });
  const expected = { autoRefreshBotPosts: true, autoRefreshNpcPosts: false };
  await waitFor(() => expect(result.current.settings).toEqual(expected));
  expect(bodies).toHaveLength(2);
});

it('a reload that began while the settings were being saved does not restore the old ones', async () => {
  const { result } = renderHook(useCommunitySettings, { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.settings).toBeDefined());
  const oldSettings = server.state.community.settings;
  const newSettings = { ...oldSettings, autoRefreshBotPosts: false };
  const respond: Record<'save' | 'reload', () => void> = { save() {}, reload() {} };
  const respondLater = (name: 'save' | 'reload', settings: object) => () =>
    new Promise((resolve) => {
      respond[name] = () => resolve({ ...server.state.community, settings });
    });
  server.responses['PATCH /settings'] = respondLater('save', newSettings);
  server.responses['GET '] = respondLater('reload', oldSettings);
  act(() => void result.current.updateSettings({ autoRefreshBotPosts: false }));
  await waitForResponses();
  act(() => void queryClient.refetchQueries());
  await waitForResponses();
  await act(async () => respond.save());
  await waitForResponses();
  await act(async () => respond.reload());
  await waitForResponses();
  expect(result.current.settings).toEqual(newSettings);
});

it('comments can be generated up to a limit, and again after one is deleted', async () => {
  const comment = (id: string) => ({ ...createMockServerPost(id), body: id });
  const counts = { commentCount: 50, remainingCommentCapacity: 0 };
  server.responses['GET /posts/1'] = () => createMockServerPost('1', { commentCount: 50 });
  server.responses['GET /posts/1/comments'] = (_body, { cursor }) =>
    cursor
      ? Promise.reject(createServerError(404))
      : { items: [comment('a'), comment('b')], nextCursor: 'n', ...counts };
  server.responses['PUT /posts/1/comments/a/hidden'] = () => ({ commentCount: 49 });
  const { result } = renderHook(() => useCommunityPost('1'), { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.post?.comments).toHaveLength(2));
  expect(result.current.canGenerateComments).toBe(false);
  await act(() => expect(result.current.loadMoreComments()).rejects.toBeDefined());
  await act(() => result.current.deleteComment('a'));
  await waitFor(() => expect(result.current.canGenerateComments).toBe(true));
  expect(result.current.post?.comments.map(({ id }) => id)).toEqual(['b']);

  server.responses['GET /posts/1'] = () => createMockServerPost('1', { commentCount: 3 });
  server.responses['GET /posts/1/comments'] = () => ({ items: [comment('c')], ...counts });
  await act(() => result.current.generateComments());
  await pollCommunityJobsOnce();
  await waitFor(() => expect(result.current.post?.comments.map(({ id }) => id)).toEqual(['c']));
  expect(result.current).toMatchObject({ isGeneratingComments: false, post: { commentCount: 3 } });
});

it('a comment that is deleted while more comments are loading does not come back', async () => {
  const comment = (id: string) => ({ ...createMockServerPost(id), body: id });
  const counts = { commentCount: 3, remainingCommentCapacity: 47 };
  let respond = () => {};
  server.responses['GET /posts/1'] = () => createMockServerPost('1', { commentCount: 3 });
  server.responses['GET /posts/1/comments'] = (_body, { cursor }) =>
    cursor
      ? new Promise((resolve) => (respond = () => resolve({ items: [comment('c')], ...counts })))
      : { items: [comment('a'), comment('b')], nextCursor: 'n', ...counts };
  server.responses['PUT /posts/1/comments/a/hidden'] = () => ({ commentCount: 2 });
  const { result } = renderHook(() => useCommunityPost('1'), { wrapper: CommunityTestWrapper });
  const getCommentIds = () => result.current.post?.comments.map(({ id }) => id);
  await waitFor(() => expect(getCommentIds()).toEqual(['a', 'b']));
  act(() => void result.current.loadMoreComments());
  await waitForResponses();
  act(() => void result.current.deleteComment('a'));
  await waitFor(() => expect(getCommentIds()).toEqual(['b']));
  await act(async () => respond());
  await waitFor(() => expect(getCommentIds()).toEqual(['b', 'c']));
});

it('after two quick deletions, shows the number of comments from the second response', async () => {
  const comment = (id: string) => ({ ...createMockServerPost(id), body: id });
  let respondToFirst = () => {};
  server.responses['GET /posts/1'] = () => createMockServerPost('1', { commentCount: 3 });
  server.responses['GET /posts/1/comments'] = () => ({ items: ['a', 'b', 'c'].map(comment) });
  server.responses['PUT /posts/1/comments/a/hidden'] = () =>
    new Promise((resolve) => (respondToFirst = () => resolve({ commentCount: 2 })));
  server.responses['PUT /posts/1/comments/b/hidden'] = () => ({ commentCount: 1 });
  const { result } = renderHook(() => useCommunityPost('1'), { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.post?.comments).toHaveLength(3));
  act(() => void result.current.deleteComment('a'));
  act(() => void result.current.deleteComment('b'));
  await waitForResponses();
  await act(async () => respondToFirst());
  await waitFor(() => expect(result.current.post?.comments.map(({ id }) => id)).toEqual(['c']));
  expect(result.current.post?.commentCount).toBe(1);
});

it('a page that was requested before new comments were generated does not hide them', async () => {
  const comment = (id: string) => ({ ...createMockServerPost(id), body: id });
  const counts = { commentCount: 3, remainingCommentCapacity: 47 };
  let firstPage = { items: [comment('old')], nextCursor: 'n', ...counts };
  let respond = () => {};
  server.responses['GET /posts/1'] = () => createMockServerPost('1', { commentCount: 3 });
  server.responses['GET /posts/1/comments'] = (_body, { cursor }) =>
    cursor
      ? new Promise(
          (resolve) => (respond = () => resolve({ items: [comment('older')], ...counts })),
        )
      : firstPage;
  const { result } = renderHook(() => useCommunityPost('1'), { wrapper: CommunityTestWrapper });
  const getCommentIds = () => result.current.post?.comments.map(({ id }) => id);
  await waitFor(() => expect(getCommentIds()).toEqual(['old']));
  act(() => void result.current.loadMoreComments());
  await waitForResponses();
  firstPage = { ...firstPage, items: [comment('new'), comment('old')] };
  await act(() => result.current.generateComments());
  await pollCommunityJobsOnce();
  await act(async () => respond());
  await waitForResponses();
  expect(getCommentIds()).toEqual(['new', 'old']);
  expect(result.current.isGeneratingComments).toBe(false);
});

it("a role's open page shows a running generation and then the new posts", async () => {
  const posts = [createMockServerPost('7')];
  server.responses['GET /character/posts'] = () => ({ items: posts.slice(), hasMore: false });
  const { result } = renderHook(() => [useCommunityAuthor('r1'), useCommunity()] as const, {
    wrapper: CommunityTestWrapper,
  });
  await waitFor(() => expect(result.current[0].posts).toHaveLength(1));
  await act(() => result.current[1].refreshCommunity());
  expect(result.current[0]).toMatchObject({ isRefreshing: false, isCommunityGenerating: true });
  posts.unshift(createMockServerPost('8'));
  server.state.community.status = 'IDLE';
  await pollCommunityJobsOnce();
  await waitFor(() => expect(result.current[0].posts).toHaveLength(2));
  expect(result.current[0].isCommunityGenerating).toBe(false);
});

it("the author of a role's own posts has the local id of the role", async () => {
  const identity = { type: 'BOT', id: 'somebody' };
  const author = { identity, nickname: 'Noa', avatar: null };
  server.responses['GET /character'] = () => ({ nickname: 'Noa', avatar: null });
  server.responses['GET /character/posts'] = (_body, query) => {
    expect(query).not.toHaveProperty('cursor');
    return { items: [createMockServerPost('7', { author })], hasMore: true };
  };
  const { result } = renderHook(() => useCommunityAuthor('r1'), { wrapper: CommunityTestWrapper });
  await waitFor(() => expect(result.current.posts).toHaveLength(1));
  expect(result.current.posts[0]?.author).toEqual({ id: 'r1', name: 'Noa', kind: 'role' });
  expect(result.current).toMatchObject({ author: { id: 'r1' }, hasMorePosts: false });
});
