/** At least two, so that a role need not say the same twice in a row. */
type Choices = [string, string, ...string[]];

/**
 * What the companion can say in one language. "|" parts one bubble from the next; "{fact}" is
 * something that the role says about itself, "{words}" what the user has just said, turned
 * around. All languages say the same in the same place, bubble for bubble: translations rely on it.
 */
export interface Phrasebook {
  /** Stands between things that are told together. */
  comma: string;
  /** Answers by what the user's words are about; the first that fits wins. */
  topics: [RegExp, Choices][];
  /** The user wants to know something about the role. */
  asksRole: RegExp;
  isQuestion: RegExp;
  /** What questions ask for, and the words in which a role's life tells of it. */
  themes: [question: RegExp, fact: RegExp][];
  aboutRole: Choices;
  unsure: Choices;
  echoes: Choices;
  listening: Choices;
  askingBack: Choices;
  /** How a role begins when it writes first. */
  openers: Choices;
  /** The first words on the phone, and those that end a silence there. */
  pickingUp: Choices;
  afterSilence: Choices;
  forPicture: Choices;
  forSticker: Choices;
  forGift: Choices;
  forTap: Choices;
  /** The user has taken a message back. */
  forRecall: Choices;
  forNewBubbles: Choices;
  forTransfer: string[];
  returningTransfer: string[];
  forgiving: string[];
  /** Said around things that the user has asked for. */
  voice: string[];
  sticker: string[];
  post: string[];
  recall: { content: string; thoughts: string[] };
  transferNote: string;
  tapSuffix: string;
  status: { content: string; text: string };
  away: { content: string; text: string };
  comment: string[];
  memory: string;
  summary: string;
  /** The user tells something worth remembering. */
  worthRemembering: RegExp;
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
