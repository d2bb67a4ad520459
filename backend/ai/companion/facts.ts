import { themes } from './phrases';
import type { LanguagePatterns, Phrasebook, QuestionTheme } from './phrases';

/**
 * The weights of terms that two texts have in common. A Chinese character counts less than a word,
 * because it may match by chance.
 */
const MATCHING_WORD_SCORE = 2;
const MATCHING_CHINESE_CHARACTER_SCORE = 1;

/**
 * Returns the terms by which a text is compared with other texts, and the score of each term. A
 * term is a Chinese character or the beginning of a word, so that "paint" and "painted" match.
 */
function getWeightedTerms(text: string, { stopWords }: LanguagePatterns): Map<string, number> {
  // Cut Korean words after two syllables to remove their endings.
  const words =
    text.toLowerCase().match(/[a-z]{3,}|[ァ-ヴー]{2,}|[가-힣]{2}(?<![가-힣]{3})/g) ?? [];
  const characters = text.match(/[一-鿿]/g) ?? [];
  const isSignificant = (term: string) => !stopWords.test(term);
  return new Map([
    ...words.filter(isSignificant).map((word) => [word.slice(0, 5), MATCHING_WORD_SCORE] as const),
    ...characters
      .filter(isSignificant)
      .map((character) => [character, MATCHING_CHINESE_CHARACTER_SCORE] as const),
  ]);
}

/**
 * Returns the sentences that are most similar to the text, or an empty array if no sentence is
 * similar enough.
 */
export function findSimilarSentences(
  sentences: readonly string[],
  text: string,
  patterns: LanguagePatterns,
  minScore = MATCHING_WORD_SCORE,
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

export const findQuestionTheme = (
  question: string,
  patterns: LanguagePatterns,
): QuestionTheme | undefined => themes.find((theme) => patterns.themes[theme].test(question));

/** Returns the facts from the persona that answer a question about the role. May be empty. */
export function findFactsAboutRole(
  facts: readonly string[],
  question: string,
  patterns: LanguagePatterns,
  phrases: Phrasebook,
): string[] {
  const theme = findQuestionTheme(question, patterns);
  if (!theme) return findSimilarSentences(facts, question, patterns);
  const matching = facts.filter((fact) => phrases.factPatterns[theme].test(fact));
  // If no fact matches a question about work, answer with the first fact, because most personas
  // begin with the occupation.
  if (matching.length === 0 && theme === 'work') return facts.slice(0, 1);
  // Prefer the most similar facts: "Do you have a brother?" asks about the brother, not about other
  // relatives.
  const related = findSimilarSentences(matching, question, patterns);
  return related.length > 0 ? related : matching;
}
