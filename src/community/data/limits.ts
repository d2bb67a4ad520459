/** The most comments that may be generated on one post. */
export const COMMUNITY_COMMENT_LIMIT = 50;
