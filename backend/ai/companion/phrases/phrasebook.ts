import type { QuestionTheme, Topic } from './topics';

/** Patterns that recognize what the user means, in one language. */
export interface LanguagePatterns {
  topics: Record<Topic, RegExp>;
  /**
   * Matches negated feelings, such as "not sad". They are removed from a text before its topic is
   * determined.
   */
  negatedFeelings: RegExp;
  isQuestion: RegExp;
  /** Matches texts that address the role ("you"). */
  addressesRole: RegExp;
  /** Matches texts in which users mention themselves ("I"). */
  mentionsUser: RegExp;
  /** Matches questions such as "Can I call you?". */
  asksToCall: RegExp;
  /** Matches questions about what the role remembers, such as the user's name. */
  asksToRecall: RegExp;
  asksName: RegExp;
  /**
   * Matches sentences in which users say their name. One of the pattern's capture groups contains
   * the name.
   */
  tellsName: RegExp;
  /** Matches questions such as "Do you like tea?". */
  asksWhetherRoleLikes: RegExp;
  /** Matches questions that need more than yes or no. */
  isOpenQuestion: RegExp;
  /** Patterns for questions about the role, by theme. */
  themes: Record<QuestionTheme, RegExp>;
  /** Matches statements that the role should remember. */
  worthRemembering: RegExp;
  tellsJob: RegExp;
  /** Matches sentences that name something from the previous sentence: "Her name was Luna." */
  namesPreviousSubject: RegExp;
  /** Frequent words that say nothing about the topic of a sentence. */
  stopWords: RegExp;
  /** Words at the beginning of a message that can be left out, such as "well". */
  fillers: RegExp;
}

/** At least two lines, so that a role never says the same line twice in a row. */
type AtLeastTwoLines = [string, string, ...string[]];

export type AnswerLines<About extends Topic> = Record<About, AtLeastTwoLines>;

/**
 * Answers to the user's messages. "|" separates bubbles. "{fact}" is a sentence about the role,
 * "{words}" the user's last text, and "{memory}" an earlier text of the user. The user's texts are
 * rewritten from the role's point of view. All languages have lines with the same meaning at the
 * same index, with the same number of bubbles.
 */
export interface ConversationLines {
  /** For messages without a known topic: a general remark, often followed by a question. */
  reactions: AtLeastTwoLines;
  followUpQuestions: AtLeastTwoLines;
  /** General remarks that comfort a sad user. */
  comforting: AtLeastTwoLines;
  echoes: AtLeastTwoLines;
  /** Responds to the user's answer to the role's question. A line of `newQuestions` follows. */
  forAnswerToRole: AtLeastTwoLines;
  newQuestions: AtLeastTwoLines;
  /**
   * Tells something about the role that is related to the user's message. Lines of
   * `tellingUnrelatedFact` introduce any other fact.
   */
  tellingRelatedFact: AtLeastTwoLines;
  tellingUnrelatedFact: AtLeastTwoLines;
  /** Introduces the answer to a very long message. */
  forLongStory: AtLeastTwoLines;
  forUnreadableText: AtLeastTwoLines;

  /**
   * Answers a question about the role with a fact from its persona. `evading` is for questions that
   * the persona does not answer.
   */
  answeringWithFact: AtLeastTwoLines;
  /** Answers with a fact that the role has just said. */
  repeatingFact: AtLeastTwoLines;
  forTasteQuestion: AtLeastTwoLines;
  evading: AtLeastTwoLines;
  /** For yes-or-no questions that the persona does not answer. */
  forYesNoQuestion: AtLeastTwoLines;
  tellingAge: AtLeastTwoLines;
  forUnknownAnswer: AtLeastTwoLines;
  remembering: AtLeastTwoLines;
  forgetting: AtLeastTwoLines;
  tellingUserName: AtLeastTwoLines;
  acceptingUserName: AtLeastTwoLines;
  /**
   * The role's moves in two games. The first two lines for the topic "boredom" propose these games.
   */
  guessingLie: AtLeastTwoLines;
  guessingDay: AtLeastTwoLines;
}

/** Lines for events, and for messages that the role sends on its own initiative. */
export interface EventLines {
  /**
   * Lines with which a role begins a conversation: `openers` in general, `whenBlocked` for a user
   * who has blocked the role, `whenUnblocked` after the user has unblocked it, and `whenMakingUp`
   * after both have blocked each other.
   */
  openers: AtLeastTwoLines;
  whenBlocked: AtLeastTwoLines;
  whenUnblocked: AtLeastTwoLines;
  whenMakingUp: AtLeastTwoLines;
  /** Lines for voice calls: `pickingUp` begins a call, and `afterSilence` ends a silence. */
  pickingUp: AtLeastTwoLines;
  afterSilence: AtLeastTwoLines;

  /** Responses to stickers, gifts, nudges and other events without text. */
  forPicture: AtLeastTwoLines;
  forSticker: AtLeastTwoLines;
  forGift: AtLeastTwoLines;
  forNudge: AtLeastTwoLines;
  forRecall: AtLeastTwoLines;
  forNewBubbles: AtLeastTwoLines;
  forCall: AtLeastTwoLines;
  forRedPacket: AtLeastTwoLines;
  forTransfer: AtLeastTwoLines;
  returningTransfer: AtLeastTwoLines;
  forgiving: AtLeastTwoLines;

  /** Responses to requests such as "send me a sticker". */
  voice: AtLeastTwoLines;
  sticker: AtLeastTwoLines;
  post: AtLeastTwoLines;
  transferNotes: AtLeastTwoLines;
  nudgeSuffixes: AtLeastTwoLines;
  statuses: AtLeastTwoLines;
  newStatus: AtLeastTwoLines;
  awayStatuses: AtLeastTwoLines;
  leaving: AtLeastTwoLines;
  /** Messages that the role recalls, and the role's thoughts about the recalled messages. */
  recalls: AtLeastTwoLines;

  /**
   * The role's posts in the feed, its comments on other posts, and its replies to comments on its
   * own posts.
   */
  moments: AtLeastTwoLines;
  comments: AtLeastTwoLines;
  commentReplies: AtLeastTwoLines;

  memory: string;
  summary: string;
}

/** All patterns and lines of one language. */
export interface Phrasebook extends ConversationLines, EventLines {
  patterns: LanguagePatterns;
  answers: AnswerLines<Topic>;
  /** Patterns for facts in the persona, by the theme of the questions that they answer. */
  factPatterns: Record<QuestionTheme, RegExp>;
  /** Matches lines that mention reading or writing, which are wrong in a voice call. */
  mentionsWriting: RegExp;
  /** The separator between clauses, such as ", ". */
  comma: string;
  /** Prepares the user's text for the patterns, for example by expanding abbreviations. */
  normalize: (text: string) => string;
  /** Rewrites the user's words from the role's point of view: "I" becomes "you". */
  swapPersons: (text: string) => string;
  /** Rewrites a sentence of the persona so that the role can say it. */
  toFirstPerson: (sentence: string) => string;
}

type WordReplacement = string | ((before: string, after: string) => string);

/** Replaces all words in one pass, so that no replacement is replaced again. */
export function replaceWords(
  text: string,
  swaps: Record<string, WordReplacement>,
  edge = '\\b',
): string {
  const words = Object.keys(swaps).sort((a, b) => b.length - a.length);
  const pattern = new RegExp(`${edge}(${words.join('|')})${edge}`, 'gi');
  return text.replace(pattern, (word, _same, at: number) => {
    const swap = swaps[word.toLowerCase()] ?? word;
    return typeof swap === 'string' ? swap : swap(text.slice(0, at), text.slice(at + word.length));
  });
}
