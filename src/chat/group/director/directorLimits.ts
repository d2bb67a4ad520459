// Limits that the prompt asks for. When the reply is parsed, only the maximum number of turns is
// enforced.
export const GROUP_DIRECTOR_MIN_TURNS = 3;
export const GROUP_DIRECTOR_MAX_TURNS = 6;
export const GROUP_DIRECTOR_MAX_SENTENCES_PER_TURN = 3;
export const GROUP_DIRECTOR_MAX_SENTENCE_CHARS = 20;

/**
 * Returns the short id of a member, such as "r1", for the request and the reply. Models copy long
 * ids with errors.
 */
export const getGroupDirectorShortSpeakerId = (index: number): string => `r${index + 1}`;
