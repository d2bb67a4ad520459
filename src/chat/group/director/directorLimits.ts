// Limits for a round of messages in a group. The prompt contains all of these limits, but the app
// itself only enforces the maximum number of turns.
export const GROUP_DIRECTOR_MIN_TURNS = 3;
export const GROUP_DIRECTOR_MAX_TURNS = 6;
export const GROUP_DIRECTOR_MAX_SENTENCES_PER_TURN = 3;
export const GROUP_DIRECTOR_MAX_SENTENCE_CHARS = 20;

/**
 * Returns a short id for a member, such as "r1". Requests and replies use short ids, because models
 * make mistakes when they copy long ids.
 */
export const getGroupDirectorShortSpeakerId = (index: number): string => `r${index + 1}`;
