/** The maximum number of groups that a user can have. Deleted groups do not count. */
export const GROUP_LIMIT = 100;

/** The maximum number of roles in a group. The user does not count. */
export const GROUP_MEMBER_LIMIT = 5;

/** The price of one round of replies, in Pirra (the app's currency). */
export const GROUP_MSG_COST = 2;

export const GROUP_NAME_LIMIT = 20;

/** The id of the user among the members of a group. */
export const GROUP_SELF_MEMBER_ID = 'me';

/**
 * A stored avatar can have this value instead of a URL. It means that no avatar was chosen, so the
 * app shows a placeholder.
 */
export const EMPTY_AVATAR = 'empty-avatar';

/** The pauses between two sentences of a member, and between two members, in milliseconds. */
export const GROUP_DEFAULT_PAUSE_MS = {
  sentenceMin: 600,
  sentenceMax: 1500,
  memberMin: 800,
  memberMax: 2200,
} as const;
