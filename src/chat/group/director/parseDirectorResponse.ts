import { robustParseToArray } from '@/ai';
import { toObjectOrEmpty, tryParse } from '@/core/app';
import { parseMemoryXml, parseXmlElementsWithSpeaker, readXmlElementText } from '../memories';
import { findSpeakerTurns } from './sanitizeDirectorOutput';

/**
 * Matches one sentence element. If its closing tag is missing, the sentence ends where the next one
 * begins.
 */
const SENTENCE_ELEMENT_PATTERN =
  /<sentence(?:\s[^<>]*)?>([\s\S]*?)(?:<\/sentence>|(?=<sentence\b))/g;

const ANY_TAG_PATTERN = /<\/?[a-z](?:[^<>]*>|\w*$)/gi;

/**
 * Returns the sentences of a turn. If the model has omitted the sentence tags or used other ones,
 * the whole text is one sentence.
 */
function getTurnSentences(turn: string): string[] {
  const sentences = [...turn.matchAll(SENTENCE_ELEMENT_PATTERN)].map(
    ([, sentence = '']) => sentence,
  );
  const hasNoSentenceTags = !/<sentence\b/.test(turn);
  return (hasNoSentenceTags ? [turn.replace(ANY_TAG_PATTERN, ' ')] : sentences)
    .map(readXmlElementText)
    .filter(Boolean);
}

function parseDirectorXmlResponse(text: string) {
  const turns = parseXmlElementsWithSpeaker('turn', text)
    .map(({ speakerId, body }) => ({ speakerId, sentences: getTurnSentences(body) }))
    .filter(({ sentences }) => sentences.length > 0);
  const memories = parseMemoryXml(text);
  return turns.length > 0 || memories.length > 0 ? { turns, memories } : null;
}

/** Parses JSON. Returns undefined if the text is invalid. */
function parseJson(text: string): unknown {
  const value = tryParse(text);
  return value === text ? undefined : value;
}

/**
 * Parses a reply that is not valid JSON as a whole, for example because the reply was cut off or
 * contains other text. A "turn" is what one member of the group says.
 */
function parseLooseDirectorTurns(text: string) {
  const turns = robustParseToArray(text);
  if (findSpeakerTurns(turns).length === 0) return undefined;
  return { turns, memories: turns.flatMap((value) => toObjectOrEmpty(value).memories ?? []) };
}

/**
 * Parses a model's reply. The prompt asks for XML, but some models write JSON, which may be
 * incomplete or surrounded by other text. Throws if neither format can be parsed.
 */
export function parseDirectorResponse(text: string): unknown {
  const read = parseDirectorXmlResponse(text) ?? parseJson(text) ?? parseLooseDirectorTurns(text);
  if (read === undefined) throw new Error('No director turns object found');
  return read;
}
