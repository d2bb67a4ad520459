import type { Phrasebook } from './phrases';

/** The facts about a role that answer a question; none when its persona does not say. */
export function findFacts(facts: string[], question: string, { themes }: Phrasebook): string[] {
  const theme = themes.find(([asked]) => asked.test(question));
  if (theme) return facts.filter((fact) => theme[1].test(fact));
  const asked = new Set(toTerms(question));
  const rated = facts.map((fact) => ({
    fact,
    score: toTerms(fact).filter((term) => asked.has(term)).length,
  }));
  const best = Math.max(1, ...rated.map(({ score }) => score));
  return rated.filter(({ score }) => score === best).map(({ fact }) => fact);
}

/** Longer words, cut to their stems, and pairs of Chinese, Japanese or Korean characters. */
function toTerms(text: string): string[] {
  const stems = (text.toLowerCase().match(/[a-z]{5,}/g) ?? []).map((word) => word.slice(0, 5));
  const characters = text.match(/[\u3040-\u9fff\uac00-\ud7af]/g) ?? [];
  return [...stems, ...characters.slice(1).map((character, at) => characters[at] + character)];
}
