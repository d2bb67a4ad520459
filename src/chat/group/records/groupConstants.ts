/** Groups that a user may have; dismissed ones do not count. */
export const GROUP_LIMIT = 100;

/** Roles in one group. The user comes on top. */
export const GROUP_MEMBER_LIMIT = 5;

/** What one round of answers costs, in Pirra. */
export const GROUP_MSG_COST = 2;

export const GROUP_NAME_LIMIT = 20;

/** Stands for the user among the members of a group. */
export const GROUP_SELF_MEMBER_ID = 'me';

/** Means that there is no picture, and is never read as a file. */
export const EMPTY_AVATAR = 'empty-avatar';

/** In milliseconds: between sentences of one speaker, and between two speakers. */
export const GROUP_DEFAULT_PAUSE_MS = {
  sentenceMin: 600,
  sentenceMax: 1500,
  memberMin: 800,
  memberMax: 2200,
} as const;
