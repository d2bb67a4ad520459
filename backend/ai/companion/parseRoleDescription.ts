import { phrasebooks, recognizeLanguage } from './phrases';
import type { Phrasebook } from './phrases';
import { fromSingularThey } from './phrases/en/toFirstPerson';
import { getPromptField } from './getPromptField';
import { addFullStop, getFirstParagraphSentences } from './sentences';
import type { ParsedPrompt } from './ParsedPrompt';

type EnglishPronoun = 'He' | 'She' | 'They';

/**
 * Pronouns that replace the role's name at the beginning of a sentence. For English,
 * `findEnglishPronoun` chooses the pronoun.
 */
const thirdPersonPronounsByPhrasebook = new Map([
  [phrasebooks['zh-TW'], '她'],
  [phrasebooks.ja, '彼'],
  [phrasebooks.ko, '그'],
  [phrasebooks.id, 'Dia'],
]);

/** Returns the pronoun of the role, which is usually the first pronoun in the persona. */
function findEnglishPronoun(persona: string): EnglishPronoun {
  const [first = ''] = /\b(s?he|hers?|his|him)\b/i.exec(persona) ?? [];
  if (first) return /^s?he?r/i.test(first) || /^she$/i.test(first) ? 'She' : 'He';
  return /\bthey\b/i.test(persona) && !/\b(you|I)\b/i.test(persona) ? 'They' : 'She';
}

const POSSESSIVES: Record<EnglishPronoun, string> = { He: 'His', She: 'Her', They: 'Their' };

/** Replaces the role's name at the beginning of a sentence: "Ivy's shop" becomes "Her shop". */
function replaceName(sentence: string, names: string[], pronoun: string): string {
  const name = names.find(
    (one) => sentence.startsWith(one) && !/^[a-z]/i.test(sentence.slice(one.length)),
  );
  if (!name) return sentence;
  const rest = sentence.slice(name.length);
  const isOwner = /^'s (?!(an?|the|not|never|always|been|got|\w+ing|\w+ed)\b)/.test(rest);
  return isOwner ? POSSESSIVES[pronoun as EnglishPronoun] + rest.slice(2) : pronoun + rest;
}

/**
 * Maps the role's pronoun to a pattern for sentences about other people. For example, if the role
 * is a "he", a sentence that begins with "She" is about somebody else.
 */
const OTHER_PERSON_PATTERNS_BY_PRONOUN: Record<string, RegExp> = {
  He: /^(She|Her|They|Their)\b/,
  She: /^(He|His|They|Their)\b/,
  They: /^(He|His|She|Her)\b/,
};

/**
 * Finds the sentences about the role in the first paragraph of the persona, and converts them to
 * the first person, so that the role can say them.
 */
function getPersonaFacts(persona: string, name: string, phrases: Phrasebook): string[] {
  const names = [name, ...name.split(' ').filter(({ length }) => length > 1)].filter(Boolean);
  const pronoun = thirdPersonPronounsByPhrasebook.get(phrases) ?? findEnglishPronoun(persona);
  return getFirstParagraphSentences(persona)
    .filter((sentence) => !OTHER_PERSON_PATTERNS_BY_PRONOUN[pronoun]?.test(sentence))
    .map((sentence) => replaceName(sentence, names, pronoun))
    .filter((sentence) => isInLanguage(sentence, phrases))
    .map((sentence) => (pronoun === 'They' ? fromSingularThey(sentence) : sentence))
    .map((sentence) => addFullStop(phrases.toFirstPerson(sentence)));
}

/**
 * Whether a sentence of the persona is in the role's language. The author may have written the
 * persona in another language, and the role must not quote such sentences.
 */
function isInLanguage(text: string, phrases: Phrasebook): boolean {
  const hasLatinLetters = phrases === phrasebooks.en || phrases === phrasebooks.id;
  const isLatin = /^[ -~]+$/.test(text);
  return (
    text !== '' && recognizeLanguage(text, phrases) === phrases && (hasLatinLetters || !isLatin)
  );
}

/** Matches ages, as in "I am 24 years old", "I am 26, a baker" or 「我28歲」. */
const AGE_PATTERN =
  /\b(\d{1,3})(?=[ -]years?[ -]old|\s?(?:歲|岁|歳|才|살|tahun))|(?:\bI am |, )(\d\d)(?=[,.]| and\b)/;

const findAge = (facts: string[]): string =>
  AGE_PATTERN.exec(facts.join(' '))?.slice(1).find(Boolean) ?? '';

/** Reads the role's age, facts and typical phrases from its description in a prompt. */
export function parseRoleDescription(
  description: string,
  phrases: Phrasebook,
  name: string,
): Pick<ParsedPrompt, 'age' | 'facts' | 'sayings' | 'name'> {
  const facts = getPersonaFacts(
    getPromptField(description, ['角色设定', '角色設定', '核心人設']),
    name,
    phrases,
  );
  const habits = getPromptField(description, ['常用口头禅', '常用口頭禪']).split(/[;；\n]/);
  return {
    name,
    age: /^\d{1,3}$/.exec(getPromptField(description, ['年龄']).trim())?.[0] ?? findAge(facts),
    facts,
    sayings: habits
      .map((habit) => habit.trim())
      .filter((habit) => isInLanguage(habit, phrases))
      .map(addFullStop),
  };
}
