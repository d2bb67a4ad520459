/** The maximum number of generated comments on a post. */
export const COMMUNITY_COMMENT_LIMIT = 50;

const MAX_NEW_COMMENTS_PRICE = 5;

/**
 * Returns the price for generating more comments, in Pirra (the in-app currency). Near the limit,
 * fewer comments are generated for a lower price.
 */
export const getNewCommentsPrice = (commentCount: number): number =>
  Math.min(MAX_NEW_COMMENTS_PRICE, COMMUNITY_COMMENT_LIMIT - commentCount);
