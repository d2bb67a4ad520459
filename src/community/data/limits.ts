/** The most comments that may be generated on one post. */
export const COMMUNITY_COMMENT_LIMIT = 50;

const PRICE = 5;

/** In Pirra. Near the limit there are fewer new comments, which cost as much less. */
export const getCommentsPrice = (commentCount: number): number =>
  Math.min(PRICE, COMMUNITY_COMMENT_LIMIT - commentCount);
