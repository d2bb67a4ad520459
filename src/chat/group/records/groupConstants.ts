/** The maximum number of groups, without dismissed ones. */
export const GROUP_LIMIT = 100;

/** The maximum number of roles in a group. The user is not counted. */
export const GROUP_MEMBER_LIMIT = 5;

/** The price of one round of replies, in Pirra. */
export const GROUP_MSG_COST = 2;

export const GROUP_NAME_LIMIT = 20;

/** The id of the user among the members of a group. */
export const GROUP_SELF_MEMBER_ID = 'me';

/** Stored instead of an avatar if there is none. Not a file name. */
export const EMPTY_AVATAR = 'empty-avatar';

/** In milliseconds: the pauses between two sentences of a member, and between two members. */
export const GROUP_DEFAULT_PAUSE_MS = {
  sentenceMin: 600,
  sentenceMax: 1500,
  memberMin: 800,
  memberMax: 2200,
} as const;
