/** The maximum number of generated comments on a post. */
export const COMMUNITY_COMMENT_LIMIT = 50;

const MAX_PRICE_OF_COMMENT_GENERATION = 5;

/**
 * Returns the price for generating more comments, in Pirra (the in-app currency). If the post has
 * almost `COMMUNITY_COMMENT_LIMIT` comments, the server generates fewer comments for a lower price.
 */
export const getCommentGenerationPrice = (commentCount: number): number =>
  Math.min(MAX_PRICE_OF_COMMENT_GENERATION, COMMUNITY_COMMENT_LIMIT - commentCount);
