import { generateCommunityComments, type CommunityOwnerIds } from '../api';
import { useRunningContentGenerations } from './runningGenerations';
import { startPostOrCommentGeneration } from './startPostOrCommentGeneration';

/** The maximum number of generated comments on a post. */
export const COMMUNITY_COMMENT_LIMIT = 50;

const MAX_PRICE = 5;

/** Lets the AI write more comments on a post, for which the user pays. */
export function useCommentGeneration(
  owner: CommunityOwnerIds,
  postId: string,
  commentCount: number,
) {
  const isGeneratingComments = useRunningContentGenerations(owner).some(
    (generation) => generation.target === 'comments' && generation.postId === postId,
  );
  return {
    isGeneratingComments,
    canGenerateComments: !isGeneratingComments && commentCount < COMMUNITY_COMMENT_LIMIT,
    /**
     * The price of more comments, in Pirra (the in-app currency). Close to the limit, the server
     * generates fewer comments for a lower price.
     */
    commentsPrice: Math.min(MAX_PRICE, COMMUNITY_COMMENT_LIMIT - commentCount),
    /** Rejects if the server does not start to generate comments. */
    generateComments: () =>
      startPostOrCommentGeneration({ ...owner, target: 'comments', postId }, () =>
        generateCommunityComments(owner.botId, postId),
      ),
  };
}
