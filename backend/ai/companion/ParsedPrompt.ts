import type { LanguagePatterns, Phrasebook } from './phrases';

/**
 * A parsed prompt, with everything that the built-in companion (a rule-based model) needs to write
 * a reply.
 */
export interface ParsedPrompt {
  system: string;
  /** The phrasebook of the language in which the role replies. */
  phrases: Phrasebook;
  /**
   * Whether to convert the reply to Simplified Chinese. The prepared lines are in Traditional
   * Chinese.
   */
  isSimplified: boolean;
  patterns: LanguagePatterns;
  /** The user's messages since the role's last reply. */
  messages: string[];
  /**
   * The text to answer: the user's new messages, joined by line breaks. For `findAnswer`, which
   * answers one message at a time, the text is only that message or its main sentence.
   */
  text: string;
  /** The role's earlier messages, one per line. */
  spokenBefore: string;
  name: string;
  /** The role's age in years. Empty if unknown. */
  age: string;
  userName: string;
  /** The user's local date, such as "2025-01-31". Empty if unknown. */
  date: string;
  /** The user's local time, such as "21:05". Empty if unknown. */
  time: string;
  /** Sentences from the role's persona, in the first person. */
  facts: string[];
  /** The role's favourite sayings. */
  sayings: string[];
  /** The user's second-to-last message. */
  previousMessage: string;
  /**
   * The user's statements in the prompt: first from earlier messages (newest first), then from the
   * memories and the summary of the chat.
   */
  statements: string[];
  /**
   * The user's statements from messages that the prompt may no longer contain. The role mentions
   * these statements only when the user asks, because the user may have deleted the messages.
   */
  olderStatements: string[];
  /** The role's last reply if the reply ended with a question. If not, an empty string. */
  lastQuestion: string;
  /** Whether the conversation is about something painful or frightening for the user. */
  isPainful: boolean;
  isCall: boolean;
  /**
   * Whether the role can repeat the user's words in its reply. False if the role and the user write
   * in different languages.
   */
  canEcho: boolean;
  /** Whether the user has just changed the style of the chat bubbles. */
  hasNewChatBubbleStyle: boolean;
}
