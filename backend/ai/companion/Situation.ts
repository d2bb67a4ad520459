import type { LanguagePatterns, Phrasebook } from './phrases';

/** What the companion has read from the prompt of a job. */
export interface Situation {
  system: string;
  /** The phrasebook of the language in which the role replies. */
  phrases: Phrasebook;
  /** Whether the role replies in Simplified Chinese. Its lines are in Traditional Chinese. */
  isSimplified: boolean;
  patterns: LanguagePatterns;
  /** The user's messages since the role's last reply. */
  messages: string[];
  /** All `messages` in one text, or the single sentence that is being answered. */
  text: string;
  /** What the role has said before, one text per line. */
  spokenBefore: string;
  name: string;
  /** The role's age in years, or "" if unknown. */
  age: string;
  userName: string;
  /** The user's local date and time of day, such as "2025-01-31" and "21:05", or "". */
  date: string;
  time: string;
  /** Sentences from the role's persona, in the first person. */
  facts: string[];
  /** The role's favourite sayings. */
  sayings: string[];
  /** The user's last message but one. */
  previousMessage: string;
  /** Sentences in which the user has told something before, newest first. */
  statements: string[];
  /**
   * Statements from older messages, which prompts may no longer contain. The user may have deleted
   * these messages, so only use the statements to answer questions.
   */
  olderStatements: string[];
  /** The role's last reply if it ended with a question, or else "". */
  lastQuestion: string;
  /** Whether the conversation is about something painful or frightening for the user. */
  isPainful: boolean;
  /** Whether this is a voice call. */
  isCall: boolean;
  /**
   * Whether the user writes in the role's language, so that the role can repeat the user's words.
   */
  canEcho: boolean;
  /** Whether the user has just changed the style of the chat bubbles. */
  hasNewBubbles: boolean;
}
