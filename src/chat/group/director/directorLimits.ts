// Limits that the prompt asks for. Only the maximum number of turns is also enforced when the reply
// is read.
export const GROUP_DIRECTOR_MIN_TURNS = 3;
export const GROUP_DIRECTOR_MAX_TURNS = 6;
export const GROUP_DIRECTOR_MAX_SENTENCES_PER_TURN = 3;
export const GROUP_DIRECTOR_MAX_SENTENCE_CHARS = 20;

/**
 * Returns the short id of a member in the request and the reply. Models copy short ids reliably.
 */
export const getGroupDirectorShortSpeakerId = (index: number): string => `r${index + 1}`;
