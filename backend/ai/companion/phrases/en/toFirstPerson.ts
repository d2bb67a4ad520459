import { replaceWords } from '../phrasebook';

/**
 * If a persona calls the role "you" or "she", "me" means the persona's author, who is the user.
 * These replacements change "me" to "you", so that the role can say the sentence to the user.
 */
const AUTHOR_TO_USER = { me: 'you', my: 'your', mine: 'yours', myself: 'yourself' };

/** Returns "I" for a "you" at the beginning of a clause, and "me" for any other "you". */
export const replaceYou = (before: string): string =>
  /(^|[,.;:]|\b(and|but|or|because|when|that|if|while|so|what|where|how|than|until|think|know))\s*$/i.test(
    before,
  )
    ? 'I'
    : 'me';

const IRREGULAR_VERBS: Record<string, string> = {
  is: 'am',
  "isn't": 'am not',
  was: 'was',
  has: 'have',
  "hasn't": "haven't",
  does: 'do',
  "doesn't": "don't",
};

/**
 * Converts a verb to the form after "I": "studies" to "study", "watches" to "watch". Keeps "grew".
 */
const toFirstPersonVerb = (verb: string): string =>
  IRREGULAR_VERBS[verb] ??
  verb
    .replace(/(?<=\w\w)ies$/, 'y')
    .replace(/(?<=ch|sh|ss|x|zz|o)es$/, '')
    .replace(/(?<=[^s])s$/, '');

/** Writes out "you're" and "she's", so that pronouns and verbs can be replaced separately. */
const expandContractions = (sentence: string): string =>
  sentence
    .replace(/\b(you|they|we)'re\b/gi, '$1 are')
    .replace(/\b(you|they)'ve\b/gi, '$1 have')
    .replace(
      /\b(s?he)'s (?=(\w+ly |never |always |just )?(been|got|had|lived|worked|known)\b)/gi,
      '$1 has ',
    )
    .replace(/\b(s?he)'s\b/gi, '$1 is');

/** Verbs that often follow "and" in personas, or begin a sentence that lacks the subject "she". */
const COMMON_VERBS =
  "is|isn't|was|has|does|doesn't|lives|loves|likes|hates|dislikes|enjoys|works|plays|speaks|talks|tells|studies|teaches|collects|runs|owns|wants|dreams|knows|cooks|writes|draws|paints|drinks|eats|sleeps|survives|smokes|drives|rides|wears|keeps|gets|goes|makes|takes|spends|needs|tries|thinks|believes|cares";

/**
 * Whether a persona in the style of notes describes the role with a noun: "A baker who hates cats",
 * "My best friend, 28, works in IT".
 */
const isNounNote = (note: string): boolean =>
  /^(an?|(my|your)(?= (\w+ ){0,2}((boy|girl|room)?(friend|mate)|husband|wife|crush|boss|neighbou?r|brother|sister)))\b/i.test(
    note,
  ) && !/\b(I|she|he|is|are|was|has)\b/i.test(note.replace(/ (who|that|which) .*/, ''));

/** Matches notes that begin with a verb: "Hates mornings". */
const VERB_NOTE_PATTERN = new RegExp(
  `^(?:(?:secretly|always|never|often|also|still) )?(?:${COMMON_VERBS}|grew|moved|can|can't)\\b`,
  'i',
);

/** Matches notes that begin with an adjective: "Terrible at chess", "Laid back, flirty, kind". */
const ADJECTIVE_NOTE_PATTERN =
  /^((originally |born |raised )?(from|in)\b|(\w+ )?(afraid|good|bad|great|terrible|obsessed|allergic|fluent|in love) (of|at|with|to|in)\b|([\w-]+ ?){1,2}, [\w -]+,)/i;

/**
 * Matches an occupation that lacks its article: "Spanish teacher, 31", "41, taxi driver in Rome".
 */
const OCCUPATION_PATTERN =
  /^(\d+, )?(?!(?:clever|eager|sober|bitter|tender)\b)((?:\w+ )?(?:\w+(?:er|or|ist|ian|man)|student|nurse|chef)\b(?=,| in | at |\.|$))/i;

/** Adds the subject that notes leave out: "Hates mornings" becomes "She hates mornings". */
function completeNote(written: string): string {
  const [, subject = '', note = ''] = /^(?:(s?he), )?(.*)$/is.exec(written) ?? [];
  const rest = note.charAt(0).toLowerCase() + note.slice(1);
  if (isNounNote(note)) return `She is ${rest}`;
  if (!subject && /\b(I|s?he|her|his)\b/i.test(note)) return note;
  if (!subject && VERB_NOTE_PATTERN.test(note)) return `She ${rest}`;
  if (OCCUPATION_PATTERN.test(note)) return `She is ${note.replace(OCCUPATION_PATTERN, '$1a $2')}`;
  return subject || ADJECTIVE_NOTE_PATTERN.test(note) ? `She is ${rest}` : note;
}

/** Matches a verb after "and", "but" or a comma, but not the second noun of "cats and dogs". */
const VERB_AFTER_CONJUNCTION_PATTERN = new RegExp(
  `(?<=(?:\\b(?:and|but)|,) (?:(?:never|always|often|also|secretly|sometimes) )?)(?:${COMMON_VERBS}` +
    `|(?!this|always|sometimes|perhaps)[a-z]{2,}[a-rt-z]s` +
    `(?= (?!(?:with|of|and|or|from|for|in|on|at|to|who|that|about|old|are|were)\\b)[a-z]| and (?:${COMMON_VERBS})\\b))\\b` +
    `|(?<=(?:never|always|often) )[a-z]{3,}s\\b`,
  'g',
);

/** Matches the text after "her" if "her" is an object: "Her father taught her to cook". */
const HER_AS_OBJECT_PATTERN =
  /^([.,;!?]|$| (to|how|that|when|in|on|at|and|with|for|because|the|an?)\b)/i;

/**
 * Converts "she" or "he" to "I", whichever comes first. The other pronoun refers to somebody else.
 */
function fromThirdPerson(sentence: string): string {
  const [first] = /\b(she|hers?|herself|he|his|him|himself)\b/i.exec(sentence) ?? [];
  if (!first) return sentence;
  const subject = /^(she|her)/i.test(first) ? 'she' : 'he';
  const isSubject = first.toLowerCase() === subject;
  const withVerbs = sentence
    .replace(
      new RegExp(
        `\\b${subject} ((?:always|often|never|also|still|sometimes|usually|only|[a-z]{3,}ly) )?([a-z']+)`,
        'gi',
      ),
      (_, adverb: string = '', verb: string) => `I ${adverb}${toFirstPersonVerb(verb)}`,
    )
    .replace(VERB_AFTER_CONJUNCTION_PATTERN, (verb) =>
      isSubject ? toFirstPersonVerb(verb) : verb,
    );
  if (subject === 'he') {
    return replaceWords(withVerbs, {
      ...AUTHOR_TO_USER,
      he: 'I',
      him: isSubject ? 'him' : 'me',
      his: 'my',
      himself: 'myself',
    });
  }
  return replaceWords(withVerbs, {
    ...AUTHOR_TO_USER,
    she: 'I',
    her: (_, after) => {
      if (!HER_AS_OBJECT_PATTERN.test(after)) return 'my';
      return isSubject ? 'her' : 'me';
    },
    hers: 'mine',
    herself: 'myself',
  });
}

/** Converts a persona that speaks to the role: "You live alone" becomes "I live alone". */
const fromSecondPerson = (sentence: string): string =>
  replaceWords(sentence, {
    ...AUTHOR_TO_USER,
    i: 'you',
    'i am': 'you are',
    'you are': 'I am',
    'you were': 'I was',
    // Adapts the second verb of sentences such as "You get up at four and are awake at nine". No
    // "you" stands before this verb, so the other replacements do not find it.
    'and are': 'and am',
    'and were': 'and was',
    you: replaceYou,
    your: 'my',
    yours: 'mine',
    yourself: 'myself',
  });

/**
 * Converts the persona of a role whose pronoun is "they": "They live alone" becomes "I live alone".
 */
export const fromSingularThey = (sentence: string): string =>
  replaceWords(expandContractions(sentence), {
    ...AUTHOR_TO_USER,
    'they are': 'I am',
    'they were': 'I was',
    they: 'I',
    them: 'me',
    their: 'my',
    theirs: 'mine',
    themselves: 'myself',
  });

/**
 * Rewrites a sentence of the persona in the first person: "She is a baker" becomes "I am a baker".
 */
export function toFirstPerson(sentence: string): string {
  const written = completeNote(expandContractions(sentence));
  // In a persona, "you" usually means the role. But if the persona calls the role "she", "you"
  // means the user.
  const isOfYou = /\byou(r|rself)?\b/i.test(written) && !/^s?he\b/i.test(written);
  if (isOfYou) return fromSecondPerson(written);
  return /^I\b/.test(written) ? written : fromThirdPerson(written);
}
