import { robustParseToArray } from '@/ai';
import { toFields, tryParse } from '@/core/app';
import { parseMemoryXml, readElementText, readSpeakerElements } from '../memories';
import { gatherTurns } from './sanitizeDirectorOutput';

/** One that was left open ends where the next begins. */
const SENTENCE = /<sentence(?:\s[^<>]*)?>([\s\S]*?)(?:<\/sentence>|(?=<sentence\b))/g;

const TAG = /<\/?[a-z](?:[^<>]*>|\w*$)/gi;

/** Some models leave out the markup of a turn's only sentence, or write another one. */
function readSentences(turn: string): string[] {
  const sentences = [...turn.matchAll(SENTENCE)].map(([, sentence = '']) => sentence);
  const isPlain = !/<sentence\b/.test(turn);
  return (isPlain ? [turn.replace(TAG, ' ')] : sentences).map(readElementText).filter(Boolean);
}

function parseDirectorXmlResponse(text: string) {
  const turns = readSpeakerElements('turn', text)
    .map(({ speakerId, body }) => ({ speakerId, sentences: readSentences(body) }))
    .filter(({ sentences }) => sentences.length > 0);
  const memories = parseMemoryXml(text);
  return turns.length > 0 || memories.length > 0 ? { turns, memories } : null;
}

/** Nothing when the text is no JSON. */
function readJson(text: string): unknown {
  const value = tryParse(text);
  return value === text ? undefined : value;
}

/** The turns of JSON in any state: among other words, in several pieces or broken off. */
function parseLooseDirectorTurns(text: string) {
  const turns = robustParseToArray(text);
  if (gatherTurns(turns).length === 0) return undefined;
  return { turns, memories: turns.flatMap((value) => toFields(value).memories ?? []) };
}

/** A director's reply as far as it can be read: XML as asked for, or JSON. */
export function parseDirectorResponse(text: string): unknown {
  const read = parseDirectorXmlResponse(text) ?? readJson(text) ?? parseLooseDirectorTurns(text);
  if (read === undefined) throw new Error('No director turns object found');
  return read;
}
