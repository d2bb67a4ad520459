import { themes } from './phrases';
import type { Hearing, Phrasebook, Theme } from './phrases';

/** Characters that stand for a word weigh half: one alone is more often a coincidence. */
const WORD = 2;
const CHARACTER = 1;

/** What a text is about, by weight: its longer words, cut to their stems, and Chinese characters. */
function toTerms(text: string, { smallWords }: Hearing): Map<string, number> {
  // What follows the first two syllables of a Korean word is mostly grammar.
  const words =
    text.toLowerCase().match(/[a-z]{3,}|[ァ-ヴー]{2,}|[가-힣]{2}(?<![가-힣]{3})/g) ?? [];
  const characters = text.match(/[一-鿿]/g) ?? [];
  const isTelling = (term: string) => !smallWords.test(term);
  return new Map([
    ...words.filter(isTelling).map((word) => [word.slice(0, 5), WORD] as const),
    ...characters.filter(isTelling).map((character) => [character, CHARACTER] as const),
  ]);
}

/** Those of the sentences that have most in common with a text; none when that is little. */
export function findRelated(
  sentences: readonly string[],
  text: string,
  hearing: Hearing,
  least = WORD,
): string[] {
  const asked = toTerms(text, hearing);
  const rated = sentences.map((sentence) => ({
    sentence,
    score: [...toTerms(sentence, hearing)]
      .filter(([term]) => asked.has(term))
      .reduce((sum, [, weight]) => sum + weight, 0),
  }));
  const best = Math.max(least, ...rated.map(({ score }) => score));
  return rated.filter(({ score }) => score === best).map(({ sentence }) => sentence);
}

export const findTheme = (question: string, hearing: Hearing): Theme | undefined =>
  themes.find((one) => hearing.themes[one].test(question));

/** The facts about a role that answer a question; none when its persona does not say. */
export function findFacts(
  facts: readonly string[],
  question: string,
  hearing: Hearing,
  phrases: Phrasebook,
): string[] {
  const theme = findTheme(question, hearing);
  if (!theme) return findRelated(facts, question, hearing);
  const fitting = facts.filter((fact) => phrases.facts[theme].test(fact));
  // Most personas begin with the occupation.
  return fitting.length === 0 && theme === 'work' ? facts.slice(0, 1) : fitting;
}
