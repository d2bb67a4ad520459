import { useInfiniteQuery, useQuery, type InfiniteData } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { activeCommunityRoleIdAtom, store, useAtomValue } from '@/core/state';
import {
  communityKeys,
  generateCommunityComments,
  hideCommunityComment,
  hideCommunityPost,
  type CommunityCommentPage,
} from '../api';
import { commentsQuery, infoQuery, isGone, postQuery } from './communityQueries';
import { joinPages } from './joinPages';
import { COMMUNITY_COMMENT_LIMIT, getCommentsPrice } from './limits';
import { generationsAtom, isOf, placeOrder, type Order } from './orders';
import { updatePost } from './updatePost';
import { useCommunityFavorite } from './useCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useRunningGeneration } from './useRunningGeneration';

/** One post of the active role's community, with its comments. */
export function useCommunityPost(postId: string) {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, owner, prefix, isKnown } = useCommunityRole(activeRoleId);
  const { botId } = owner;
  const enabled = isKnown && !!postId;

  // The feed has read it already, as a rule.
  const info = useQuery({ ...infoQuery(owner), enabled: isKnown, staleTime: Infinity });
  const read = useQuery({ ...postQuery(owner, postId), enabled });
  const comments = useInfiniteQuery({ ...commentsQuery(owner, postId), enabled });
  useRunningGeneration(owner, info.data);

  const known = isGone(read.error) ? undefined : read.data;
  const post = useMemo(
    () => known && { ...known, comments: joinPages(comments.data?.pages) },
    [known, comments.data],
  );

  const isOwn = (order: Order) =>
    isOf(owner)(order) && order.target === 'comments' && order.postId === postId;
  const isGeneratingComments = useAtomValue(generationsAtom).some(isOwn);
  const commentCount = post?.commentCount ?? comments.data?.pages[0]?.commentCount ?? 0;

  const like = useCommunityLikeMutation(queryClient, prefix, botId);
  const favorite = useCommunityFavorite(queryClient, prefix, botId);

  return {
    contacts,
    activeContact: contact,
    post,
    isLoading: info.isLoading || read.isLoading,
    /** The post may be there, but could not be read. */
    isError: read.isError && !isGone(read.error),
    retry: () => void read.refetch(),
    isLoadingComments: comments.isLoading || comments.isFetchingNextPage,
    isGeneratingComments,
    /** Also when not even the first ones could be read. */
    hasMoreComments: comments.hasNextPage || comments.isLoadingError,
    /** Nobody pays for more before those that are there have been read. */
    canGenerateComments:
      comments.isSuccess && !isGeneratingComments && commentCount < COMMUNITY_COMMENT_LIMIT,
    commentsPrice: getCommentsPrice(commentCount),
    /** Rejects when the page cannot be read; what is loaded stays. */
    loadMoreComments: async () => {
      await comments.fetchNextPage({ throwOnError: true });
    },
    isCommunityGenerating: info.data?.status === 'GENERATING',
    generateComments: async () => {
      if (store.get(generationsAtom).some(isOwn)) return;
      await placeOrder({ ...owner, target: 'comments', postId }, () =>
        generateCommunityComments(botId, postId),
      );
    },
    toggleLike: async () => {
      if (post) await like(post);
    },
    toggleFavorite: async () => {
      if (post) await favorite(post);
    },
    deletePost: async () => {
      await hideCommunityPost(botId, postId);
      for (const queryKey of [communityKeys.posts(prefix), communityKeys.characterPosts(prefix)]) {
        void queryClient.invalidateQueries({ queryKey });
      }
    },
    deleteComment: async (commentId: string) => {
      const { commentCount: left } = await hideCommunityComment(botId, postId, commentId);
      updatePost(queryClient, prefix, postId, { commentCount: left });
      queryClient.setQueryData<InfiniteData<CommunityCommentPage>>(
        communityKeys.comments(prefix, postId),
        (list) => list && { ...list, pages: list.pages.map(withoutComment(commentId, left)) },
      );
    },
  };
}

const withoutComment =
  (commentId: string, commentCount: number) => (page: CommunityCommentPage) => ({
    ...page,
    items: page.items.filter(({ id }) => id !== commentId),
    commentCount,
    remainingCommentCapacity: COMMUNITY_COMMENT_LIMIT - commentCount,
  });
