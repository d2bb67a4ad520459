import { decodeXmlEntities } from '@/roles/official/xmlEntities';

/** A fact that one member should remember. */
export interface GroupMemory {
  speakerId: string;
  content: string;
}

const MIN_LENGTH = 6;
const MAX_IN_REPLY = 3;

export const toOneLine = (text: string): string => text.replace(/\s+/g, ' ').trim();

/** The text of an element. Decoded last, so that nobody can write markup in a sentence. */
export const readElementText = (body: string): string => decodeXmlEntities(toOneLine(body));

/**
 * The elements of a name that say who speaks, wherever they stand. One that was left open ends
 * where the next begins: nobody speaks for another. Of a reply that breaks off, the last turn keeps
 * its whole sentences, while half a memory may be a wrong one.
 */
export const readSpeakerElements = (
  name: 'turn' | 'memory',
  text: string,
): { speakerId: string; body: string }[] =>
  [
    ...text.matchAll(
      new RegExp(
        `<${name}\\b[^>]*?\\sspeakerId\\s*=\\s*(["'])([^"']*)\\1[^>]*>([\\s\\S]*?)(?:</${name}>|(?=<${name}\\b)${name === 'turn' ? '|$' : ''})`,
        'g',
      ),
    ),
  ].map(([, , speakerId = '', body = '']) => ({ speakerId, body }));

/** The memories of a director's reply, with the speakers as it wrote them. */
export const parseMemoryXml = (text: string): GroupMemory[] =>
  readSpeakerElements('memory', text)
    .map(({ speakerId, body }) => ({ speakerId, content: readElementText(body) }))
    .filter(({ content }) => content.length >= MIN_LENGTH)
    .slice(0, MAX_IN_REPLY);

/** The short ids of a request mean nothing later: names take their place. */
export const sanitizeGroupMemoryContent = (
  text: string,
  names: ReadonlyMap<string, string>,
): string =>
  toOneLine(
    text
      .replace(/[(（]\s*r\d+\s*[)）]/gi, '')
      .replace(/\br\d+\b/gi, (id) => names.get(id.toLowerCase()) ?? ''),
  );
