import { themes } from './phrases';
import type { LanguagePatterns, Phrasebook, Theme } from './phrases';

/**
 * Weights of terms. A single Chinese character counts less than a word, since it may match by
 * chance.
 */
const WORD_WEIGHT = 2;
const CHARACTER_WEIGHT = 1;

/**
 * Returns the terms of a text that show what it is about, with their weights: the first letters of
 * longer words, and Chinese characters.
 */
function getWeightedTerms(text: string, { stopWords }: LanguagePatterns): Map<string, number> {
  // Korean words are cut after two syllables, because endings follow.
  const words =
    text.toLowerCase().match(/[a-z]{3,}|[ァ-ヴー]{2,}|[가-힣]{2}(?<![가-힣]{3})/g) ?? [];
  const characters = text.match(/[一-鿿]/g) ?? [];
  const isSignificant = (term: string) => !stopWords.test(term);
  return new Map([
    ...words.filter(isSignificant).map((word) => [word.slice(0, 5), WORD_WEIGHT] as const),
    ...characters.filter(isSignificant).map((character) => [character, CHARACTER_WEIGHT] as const),
  ]);
}

/**
 * Returns the sentences that share most terms with the text, or none if the best match is too weak.
 */
export function findRelatedSentences(
  sentences: readonly string[],
  text: string,
  patterns: LanguagePatterns,
  minScore = WORD_WEIGHT,
): string[] {
  const asked = getWeightedTerms(text, patterns);
  const rated = sentences.map((sentence) => ({
    sentence,
    score: [...getWeightedTerms(sentence, patterns)]
      .filter(([term]) => asked.has(term))
      .reduce((sum, [, weight]) => sum + weight, 0),
  }));
  const best = Math.max(minScore, ...rated.map(({ score }) => score));
  return rated.filter(({ score }) => score === best).map(({ sentence }) => sentence);
}

export const findTheme = (question: string, patterns: LanguagePatterns): Theme | undefined =>
  themes.find((theme) => patterns.themes[theme].test(question));

/** Returns the facts that answer a question about the role, or none if its persona does not. */
export function findFacts(
  facts: readonly string[],
  question: string,
  patterns: LanguagePatterns,
  phrases: Phrasebook,
): string[] {
  const theme = findTheme(question, patterns);
  if (!theme) return findRelatedSentences(facts, question, patterns);
  const matching = facts.filter((fact) => phrases.factPatterns[theme].test(fact));
  // Most personas begin with the occupation.
  if (matching.length === 0 && theme === 'work') return facts.slice(0, 1);
  // "Do you have a brother?" is better answered with him than with other relatives.
  const related = findRelatedSentences(matching, question, patterns);
  return related.length > 0 ? related : matching;
}
