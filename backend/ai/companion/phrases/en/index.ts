import { swapWords } from '../phrasebook';
import type { Phrasebook } from '../phrasebook';
import { curiosity } from './curiosity';
import { hearing } from './hearing';
import { lines } from './lines';
import { occasions } from './occasions';
import { remarks } from './remarks';
import { shorthand } from './shorthand';
import { subjects } from './subjects';

/** "You" is "I" where a clause begins, and "me" elsewhere. */
const fromYou = (before: string) =>
  /(^|[,.;:]|\b(and|but|or|because|when|that|if|while|so|what|where|how|than|until|think|know))\s*$/i.test(
    before,
  )
    ? 'I'
    : 'me';

/** In a persona about "you" or "she", "me" is its author, who is the user. */
const fromUser = { me: 'you', my: 'your', mine: 'yours', myself: 'yourself' };

const verbsOfI: Record<string, string> = {
  is: 'am',
  "isn't": 'am not',
  was: 'was',
  has: 'have',
  "hasn't": "haven't",
  does: 'do',
  "doesn't": "don't",
};

/** "Studies" is "study", "watches" is "watch", "lies" is "lie"; "grew" stays. */
const toVerbOfI = (verb: string): string =>
  verbsOfI[verb] ??
  verb
    .replace(/(?<=\w\w)ies$/, 'y')
    .replace(/(?<=ch|sh|ss|x|zz|o)es$/, '')
    .replace(/(?<=[^s])s$/, '');

/** Adds the missing subject or verb to notes: "My boyfriend, works in IT", "She, 26, a baker". */
const completeNote = (note: string): string =>
  note.replace(NOTE, (article) => `She is ${article.toLowerCase()}`).replace(/^She, /, 'She is ');
const NOTE =
  /^(an?|my(?= (\w+ ){0,2}((boy|girl)?friend|husband|wife|crush|boss|neighbou?r|brother|sister)))\b(?!.*\b(I|she|he|is|are|was|has)\b)/i;

/** Who is told of as "she" or "he" speaks. What follows an "and" may be a thing, and not a verb. */
const fromThirdPerson = (sentence: string): string =>
  sentence
    .replace(
      /\b(?:she|he) ((?:always|often|never|also|still|sometimes|usually|only|[a-z]{3,}ly) )?([a-z']+)/gi,
      (_, how: string = '', verb: string) => `I ${how}${toVerbOfI(verb)}`,
    )
    .replace(
      /(?<=\b(?:and|but) |, )(?:is|has|does|lives|loves|likes|works|writes|speaks|[a-z]+s(?= (?:an?|the|every|no|her|his|him|it|them)\b))\b/g,
      toVerbOfI,
    );

export const en: Phrasebook = {
  hearing,
  answers: { ...remarks, ...curiosity, ...subjects },
  ...lines,
  ...occasions,
  facts: {
    self: /./,
    work: /^I (am the|draw|host|run|study|repair|tune|look after|am captain)|\b(work|job|conductor|detective|nurse)\b/i,
    home: /\b(live|floor|flat|home|house|town|inn)\b/i,
    origin: /\b(grew up|born|island|were nine|was nine|from [A-Z])/,
    pets: /\b(cat|dogs?|pet|goose)\b/i,
    family: /\b(sister|brother|married|parents|family|twin)\b/i,
    food: /\b(cook|soup|coffee|cereal|bread|pancakes|bun|marmalade|tomatoes)\b/i,
    music: /\b(cello|piano|records|band|recordings|radio|hum)\b/i,
    hobbies: /\b(learning|collect|repair|cycle|list|built|sundays|swim|chess|keep a tin)\b/i,
  },
  ofWriting:
    /\b((had to|have|ve) read|read that again|reading that|you (wrote|write)|writes back|wrote to you|the keys)\b/i,
  comma: ', ',
  spellOut: (words) => swapWords(words.replaceAll('’', "'"), shorthand).trim(),
  turnAround: (words) =>
    swapWords(words, {
      "i'm": 'you are',
      'i am': 'you are',
      "i've": 'you have',
      "i'll": 'you will',
      "i'd": 'you would',
      'i was': 'you were',
      i: 'you',
      me: 'you',
      my: 'your',
      mine: 'yours',
      myself: 'yourself',
      we: 'you',
      us: 'you',
      our: 'your',
      "you're": 'I am',
      "you've": 'I have',
      "you'll": 'I will',
      "you'd": 'I would',
      'you are': 'I am',
      'you were': 'I was',
      you: fromYou,
      your: 'my',
      yours: 'mine',
      yourself: 'myself',
    }),
  toFirstPerson: (sentence) => {
    if (/\byou(r|rself)?\b/i.test(sentence)) {
      return swapWords(sentence, {
        ...fromUser,
        i: 'you',
        'i am': 'you are',
        'you are': 'I am',
        'you were': 'I was',
        // "You get up at four and are awake at nine."
        'and are': 'and am',
        'and were': 'and was',
        you: fromYou,
        your: 'my',
        yours: 'mine',
        yourself: 'myself',
      });
    }
    const told = completeNote(sentence);
    if (/^I\b/.test(told) || !/\b(s?he|her|his)\b/i.test(told)) return told;
    return swapWords(fromThirdPerson(told), {
      ...fromUser,
      she: 'I',
      he: 'I',
      her: 'my',
      his: 'my',
      herself: 'myself',
      himself: 'myself',
    });
  },
};
