import type { Hearing, Phrasebook } from './phrases';

/** What the companion understands of a job. */
export interface Situation {
  system: string;
  /** The language that the role speaks, and the one in which the user has just written. */
  phrases: Phrasebook;
  hearing: Hearing;
  /** What the user has written since the role last spoke, message by message. */
  messages: string[];
  /** The same as one text. */
  words: string;
  /** What the role has said before. */
  said: string;
  name: string;
  /** "" where the prompt does not say. */
  age: string;
  userName: string;
  /** The user's date and time of day, as "2025-01-31" and "21:05". */
  date: string;
  time: string;
  /** Sentences about the role that it can say itself. */
  facts: string[];
  /** Phrases that the role likes to use. */
  habits: string[];
  /** The user's message before the latest one. */
  previous: string;
  /** What the user has told before, sentence by sentence, the newest first. */
  told: string[];
  /**
   * The same for messages that the prompt may no longer contain. They only answer questions, since
   * the user may have deleted them.
   */
  toldBefore: string[];
  /** What the role has asked last, and these messages may answer; "" when it was no question. */
  question: string;
  /** The talk is about something that hurts or frightens the user. */
  isHeavy: boolean;
  /** They talk on the phone. */
  isSpoken: boolean;
  /** The role can say the user's words again. */
  canEcho: boolean;
  /** The user has just given the chat other bubbles. */
  hasNewBubbles: boolean;
}
