import type { Theme, Topic } from './topics';

/** Patterns that recognise what the user means, in one language. */
export interface LanguagePatterns {
  topics: Record<Topic, RegExp>;
  /** Negated feelings, such as "not sad". They are removed before the topic is determined. */
  negatedFeelings: RegExp;
  isQuestion: RegExp;
  /** The text addresses the role: "you". */
  addressesRole: RegExp;
  /** The text mentions the user: "I". */
  mentionsUser: RegExp;
  /** The user asks whether they can call the role. */
  asksToCall: RegExp;
  /** The user asks what the role remembers, or for their own name. */
  asksToRecall: RegExp;
  asksName: RegExp;
  /** The user says their name, which is in one of the groups. */
  tellsName: RegExp;
  /** The user asks whether the role likes something. */
  asksWhetherRoleLikes: RegExp;
  /** The question needs more than yes or no. */
  isOpenQuestion: RegExp;
  /** What a question about the role asks for. */
  themes: Record<Theme, RegExp>;
  /** The user tells something worth remembering. */
  worthRemembering: RegExp;
  /** The user tells what their job is. */
  tellsJob: RegExp;
  /** The sentence names what the one before is about: "Her name was Luna." */
  namesPreviousSubject: RegExp;
  /** Frequent words that say nothing about the topic of a sentence. */
  stopWords: RegExp;
  /** Words at the beginning of a message that can be left out, such as "well". */
  fillers: RegExp;
}

/** At least two, so that a role does not repeat itself at once. */
type Lines = [string, string, ...string[]];

export type AnswerLines<About extends Topic> = Record<About, Lines>;

/**
 * Answers to the user's messages. "|" separates bubbles. "{fact}" is a sentence about the role,
 * "{words}" is the user's last text and "{memory}" an earlier one, both from the role's point of
 * view. All languages have lines with the same meaning at the same index, with the same number of
 * bubbles.
 */
export interface ConversationLines {
  /** For messages without a known topic: a general remark, often followed by a question. */
  reactions: Lines;
  followUpQuestions: Lines;
  /** General remarks for users who have a hard time. */
  comforting: Lines;
  echoes: Lines;
  /** Responds to the user's answer to the role's question. A line of `newQuestions` follows. */
  forAnswerToRole: Lines;
  newQuestions: Lines;
  /**
   * Tells something about the role that is related to the user's message. Lines of
   * `tellingUnrelatedFact` introduce any other fact.
   */
  tellingRelatedFact: Lines;
  tellingUnrelatedFact: Lines;
  /** Introduces the answer to a very long message. */
  forLongStory: Lines;
  /** Responds to unreadable text. */
  forUnreadableText: Lines;

  /**
   * Answers a question about the role with a fact from its persona. `evading` is for questions that
   * the persona does not answer.
   */
  answeringWithFact: Lines;
  /** Answers with a fact that the role has just said. */
  repeatingFact: Lines;
  forTasteQuestion: Lines;
  evading: Lines;
  /** For yes-or-no questions that the persona does not answer. */
  forYesNoQuestion: Lines;
  tellingAge: Lines;
  forUnknownAnswer: Lines;
  remembering: Lines;
  forgetting: Lines;
  tellingUserName: Lines;
  acceptingUserName: Lines;
  /**
   * The role's moves in two games. The first two lines for the topic "boredom" propose these games.
   */
  guessingLie: Lines;
  guessingDay: Lines;
}

/** Lines for events and for messages that the role sends unasked. */
export interface EventLines {
  /**
   * Lines with which a role begins a conversation: `openers` in general, `whenBlocked` for a user
   * who has blocked the role, `whenUnblocked` after the user has unblocked it, and `whenMakingUp`
   * after both have blocked each other.
   */
  openers: Lines;
  whenBlocked: Lines;
  whenUnblocked: Lines;
  whenMakingUp: Lines;
  /** For voice calls: `pickingUp` has the first sentence, and `afterSilence` ends a silence. */
  pickingUp: Lines;
  afterSilence: Lines;

  /** Responses to stickers, gifts, nudges and other events without text. */
  forPicture: Lines;
  forSticker: Lines;
  forGift: Lines;
  forNudge: Lines;
  forRecall: Lines;
  forNewBubbles: Lines;
  forCall: Lines;
  forRedPacket: Lines;
  forTransfer: Lines;
  returningTransfer: Lines;
  forgiving: Lines;

  /** Responses to requests such as "send me a sticker". */
  voice: Lines;
  sticker: Lines;
  post: Lines;
  transferNotes: Lines;
  nudgeSuffixes: Lines;
  statuses: Lines;
  newStatus: Lines;
  awayStatuses: Lines;
  leaving: Lines;
  /** Messages that the role recalls, followed by its thoughts about them. */
  recalls: Lines;

  /**
   * The role's posts in the feed, its comments on other posts, and its replies to comments on its
   * own posts.
   */
  moments: Lines;
  comments: Lines;
  commentReplies: Lines;

  memory: string;
  summary: string;
}

/** All patterns and lines of one language. */
export interface Phrasebook extends ConversationLines, EventLines {
  patterns: LanguagePatterns;
  answers: AnswerLines<Topic>;
  /** Patterns that find the facts about a role for each theme of a question. */
  factPatterns: Record<Theme, RegExp>;
  /** Matches lines that mention reading or writing, which are wrong in a voice call. */
  mentionsWriting: RegExp;
  /** Separates clauses. */
  comma: string;
  /** Writes out abbreviations, or converts to the script of the patterns. */
  normalise: (text: string) => string;
  /** Rewrites the user's words from the role's point of view: "I" becomes "you". */
  swapPersons: (text: string) => string;
  /** Rewrites a sentence of the persona so that the role can say it. */
  toFirstPerson: (sentence: string) => string;
}

type Swap = string | ((before: string, after: string) => string);

/** Replaces all words in one pass, so that no replacement is replaced again. */
export function swapWords(text: string, swaps: Record<string, Swap>, edge = '\\b'): string {
  const words = Object.keys(swaps).sort((a, b) => b.length - a.length);
  const pattern = new RegExp(`${edge}(${words.join('|')})${edge}`, 'gi');
  return text.replace(pattern, (word, _same, at: number) => {
    const swap = swaps[word.toLowerCase()] ?? word;
    return typeof swap === 'string' ? swap : swap(text.slice(0, at), text.slice(at + word.length));
  });
}
