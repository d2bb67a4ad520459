import { robustParseToArray } from '@/ai';
import { tryParse } from '@/core/app';
import { parseMemoryXml, readElementText, readSpeakerElements } from '../memories';

/** One that was left open ends where the next begins. */
const SENTENCE = /<sentence(?:\s[^<>]*)?>([\s\S]*?)(?:<\/sentence>|(?=<sentence\b))/g;

/** Some models leave out the markup of a turn's only sentence. */
function readSentences(turn: string): string[] {
  const sentences = [...turn.matchAll(SENTENCE)].map(([, sentence = '']) => sentence);
  return (turn.includes('<') ? sentences : [turn]).map(readElementText).filter(Boolean);
}

function parseDirectorXmlResponse(text: string) {
  const turns = readSpeakerElements('turn', text)
    .map(({ speakerId, body }) => ({ speakerId, sentences: readSentences(body) }))
    .filter(({ sentences }) => sentences.length > 0);
  const memories = parseMemoryXml(text);
  return turns.length > 0 || memories.length > 0 ? { turns, memories } : null;
}

const LOOSE_TURN = /"speakerId"\s*:\s*"([^"]*)"\s*,\s*"sentences"\s*:\s*(\[[^\]]*\])/g;

/** The turns that are whole, out of JSON that is not. */
function parseLooseDirectorTurns(text: string) {
  const turns = [...text.matchAll(LOOSE_TURN)].flatMap(([, speakerId, list = '']) => {
    const sentences = tryParse(list);
    return Array.isArray(sentences) ? [{ speakerId, sentences: sentences as unknown[] }] : [];
  });
  return turns.length > 0 ? { turns, memories: [] } : null;
}

/** Nothing when the text is no JSON. */
function readJson(text: string): unknown {
  const value = tryParse(text);
  return value === text ? undefined : value;
}

const hasTurns = (value: unknown): boolean =>
  Array.isArray((value as { turns?: unknown } | null | undefined)?.turns);

/** A director's reply as far as it can be read: XML as asked for, or JSON in any state. */
export function parseDirectorResponse(text: string): unknown {
  const read =
    parseDirectorXmlResponse(text) ??
    readJson(text) ??
    parseLooseDirectorTurns(text) ??
    robustParseToArray(text).find(hasTurns);
  if (read === undefined) throw new Error('No director turns object found');
  return read;
}
