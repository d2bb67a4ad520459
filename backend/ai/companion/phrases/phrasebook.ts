import type { Theme, Topic } from './topics';

/** What the companion understands of a language. */
export interface Hearing {
  topics: Record<Topic, RegExp>;
  /** "Not sad": what somebody says that they do not feel is not what they speak of. */
  denied: RegExp;
  isQuestion: RegExp;
  /** The words speak of the role: "you". */
  asksRole: RegExp;
  /** The words speak of the user: "I". */
  speaksOfSelf: RegExp;
  /** The user wants to ring the role up. */
  asksToCall: RegExp;
  /** The user wants to know what the role remembers, or what they are called. */
  asksToRecall: RegExp;
  asksName: RegExp;
  /** The user says what they are called. The name is in one of the groups. */
  callsSelf: RegExp;
  /** The user wants to know whether the role likes something. */
  asksTaste: RegExp;
  /** The question has more answers than yes and no. */
  asksWhat: RegExp;
  /** What questions ask for. */
  themes: Record<Theme, RegExp>;
  /** The user tells something worth remembering. */
  worthRemembering: RegExp;
  /** The user tells what they do for a living. */
  tellsOfWork: RegExp;
  /** Names what the sentence before told of: "her name was Luna". */
  namesIt: RegExp;
  /** Words that do not tell what a sentence is about. */
  smallWords: RegExp;
  /** How people begin to speak before they say anything. */
  fillers: RegExp;
}

/** At least two, so that a role need not say the same twice in a row. */
type Choices = [string, string, ...string[]];

export type Answers<About extends Topic> = Record<About, Choices>;

/**
 * What the companion says to what the user writes. "|" parts one bubble from the next. "{fact}" is
 * something that the role says about itself, "{words}" what the user has just said and "{memory}"
 * what they said before, both turned around. All languages say the same in the same place, bubble
 * for bubble: translations rely on it.
 */
export interface Talk {
  /** To what is none of the topics: a remark that fits everything, and a question that does. */
  reactions: Choices;
  askingBack: Choices;
  /** The same, while the user has a hard time. */
  comforting: Choices;
  echoes: Choices;
  /** The user has answered the role's question, and what the role can ask next. */
  heard: Choices;
  newQuestions: Choices;
  /** The role's own life comes in, because it fits, or to keep the talk going. */
  sharing: Choices;
  aside: Choices;
  /** Before the answer to a very long message. */
  forLongStory: Choices;
  /** Nobody can read that. */
  puzzled: Choices;

  /** Questions about the role, with and without an answer, and about everything else. */
  aboutRole: Choices;
  /** The same, a moment after the role has told it. */
  repeating: Choices;
  taste: Choices;
  evading: Choices;
  /** The same, where yes or no would do. */
  undecided: Choices;
  tellingAge: Choices;
  unsure: Choices;
  remembering: Choices;
  forgetting: Choices;
  naming: Choices;
  renaming: Choices;
  /** How it goes on where the user plays along: the first two lines to boredom propose a game. */
  guessingLie: Choices;
  guessingDay: Choices;
}

/** What it says and does beside that. */
export interface Occasions {
  /** How a role begins when it writes first, also to somebody who has blocked it, or no longer. */
  openers: Choices;
  whenBlocked: Choices;
  whenUnblocked: Choices;
  whenMakingUp: Choices;
  /** The first words on the phone, and those that end a silence there. */
  pickingUp: Choices;
  afterSilence: Choices;

  /** What the user did without words. */
  forPicture: Choices;
  forSticker: Choices;
  forGift: Choices;
  forTap: Choices;
  forRecall: Choices;
  forNewBubbles: Choices;
  forCall: Choices;
  forRedPacket: Choices;
  forTransfer: Choices;
  returningTransfer: Choices;
  forgiving: Choices;

  /** What the user has asked for, and what is said around it. */
  voice: Choices;
  sticker: Choices;
  post: Choices;
  transferNotes: Choices;
  tapSuffixes: Choices;
  statuses: Choices;
  newStatus: Choices;
  awayStatuses: Choices;
  leaving: Choices;
  /** What a role takes back, with its thoughts after that. */
  recalls: Choices;

  /** What a role posts, says of other people's moments, and answers to those who comment its own. */
  moments: Choices;
  comments: Choices;
  commentReplies: Choices;

  memory: string;
  summary: string;
}

/** One language, heard and spoken. */
export interface Phrasebook extends Talk, Occasions {
  hearing: Hearing;
  answers: Answers<Topic>;
  /** The words in which a role's life tells of a theme. */
  facts: Record<Theme, RegExp>;
  /** Lines in which somebody reads or writes, which nobody does on the phone. */
  ofWriting: RegExp;
  /** Stands between things that are told together. */
  comma: string;
  /** Writes out what people shorten, and gives other scripts the usual form. */
  spellOut: (words: string) => string;
  /** Turns the user's words around, from "I" to "you". */
  turnAround: (words: string) => string;
  /** Makes a sentence about the role one that it says itself. */
  toFirstPerson: (sentence: string) => string;
}

type Swap = string | ((before: string) => string);

/** Replaces words all at once, so that none is replaced twice. */
export function swapWords(text: string, swaps: Record<string, Swap>, edge = '\\b'): string {
  const words = Object.keys(swaps).sort((a, b) => b.length - a.length);
  const pattern = new RegExp(`${edge}(${words.join('|')})${edge}`, 'gi');
  return text.replace(pattern, (word, _same, at: number) => {
    const swap = swaps[word.toLowerCase()] ?? word;
    return typeof swap === 'string' ? swap : swap(text.slice(0, at));
  });
}
