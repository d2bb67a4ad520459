// What the prompt asks for. Only the number of turns is also held when the reply is read.
export const GROUP_DIRECTOR_MIN_TURNS = 3;
export const GROUP_DIRECTOR_MAX_TURNS = 6;
export const GROUP_DIRECTOR_MAX_SENTENCES_PER_TURN = 3;
export const GROUP_DIRECTOR_MAX_SENTENCE_CHARS = 20;

/** What request and reply call a member, by its place in the round. Models copy it without fault. */
export const getGroupDirectorShortSpeakerId = (index: number): string => `r${index + 1}`;
