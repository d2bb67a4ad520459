import { robustParseToArray } from '@/ai';
import { toRecord, tryParse } from '@/core/app';
import { parseMemoryXml, readElementText, readSpeakerElements } from '../memories';
import { findTurns } from './sanitizeDirectorOutput';

/** An unclosed sentence ends where the next one begins. */
const SENTENCE = /<sentence(?:\s[^<>]*)?>([\s\S]*?)(?:<\/sentence>|(?=<sentence\b))/g;

const TAG = /<\/?[a-z](?:[^<>]*>|\w*$)/gi;

/** Some models omit the tags around the only sentence of a turn, or use other tags. */
function readSentences(turn: string): string[] {
  const sentences = [...turn.matchAll(SENTENCE)].map(([, sentence = '']) => sentence);
  const hasNoSentenceTags = !/<sentence\b/.test(turn);
  return (hasNoSentenceTags ? [turn.replace(TAG, ' ')] : sentences)
    .map(readElementText)
    .filter(Boolean);
}

function parseDirectorXmlResponse(text: string) {
  const turns = readSpeakerElements('turn', text)
    .map(({ speakerId, body }) => ({ speakerId, sentences: readSentences(body) }))
    .filter(({ sentences }) => sentences.length > 0);
  const memories = parseMemoryXml(text);
  return turns.length > 0 || memories.length > 0 ? { turns, memories } : null;
}

/** Returns undefined if the text is not JSON. */
function readJson(text: string): unknown {
  const value = tryParse(text);
  return value === text ? undefined : value;
}

/** Finds turns in incomplete JSON, in several pieces of JSON, and in JSON within other text. */
function parseLooseDirectorTurns(text: string) {
  const turns = robustParseToArray(text);
  if (findTurns(turns).length === 0) return undefined;
  return { turns, memories: turns.flatMap((value) => toRecord(value).memories ?? []) };
}

/**
 * Parses the reply of a model: XML, which the prompt asks for, or JSON. Throws if there are no
 * turns.
 */
export function parseDirectorResponse(text: string): unknown {
  const read = parseDirectorXmlResponse(text) ?? readJson(text) ?? parseLooseDirectorTurns(text);
  if (read === undefined) throw new Error('No director turns object found');
  return read;
}
