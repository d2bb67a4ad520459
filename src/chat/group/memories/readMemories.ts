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
export const readElementText = (body: string): string =>
  decodeXmlEntities(toOneLine(body.replace(/<!\[CDATA\[|\]\]>/g, '')));

/** Some models spell the name of the attribute in their own way. */
const SPEAKER = /\sspeaker(?:_?id)?\s*=\s*(["'])([^"']*)\1/i;

/**
 * The elements of a name that say who speaks, wherever they stand. One that was left open ends
 * where the next begins: nobody speaks for another. Of a reply that breaks off, the last turn keeps
 * its whole sentences, while half a memory may be a wrong one.
 */
export function readSpeakerElements(
  name: 'turn' | 'memory',
  text: string,
): { speakerId: string; body: string }[] {
  const beginsHere = new RegExp(`(?=<${name}\\b)`);
  return text.split(beginsHere).flatMap((part, index, { length }) => {
    const start = part.indexOf('>') + 1;
    const speakerId = SPEAKER.exec(part.slice(0, start))?.[2];
    if (speakerId === undefined || !part.startsWith(`<${name}`)) return [];
    const end = part.indexOf(`</${name}>`, start);
    if (end >= 0) return { speakerId, body: part.slice(start, end) };
    const isWhole = index < length - 1 || name === 'turn';
    return isWhole ? { speakerId, body: part.slice(start) } : [];
  });
}

/** The memories of a director's reply, with the speakers as it wrote them. */
export const parseMemoryXml = (text: string): GroupMemory[] =>
  readSpeakerElements('memory', text)
    .map(({ speakerId, body }) => ({ speakerId, content: readElementText(body) }))
    .filter(({ content }) => content.length >= MIN_LENGTH)
    .slice(0, MAX_IN_REPLY);

/**
 * The short ids of a request mean nothing later: names take their place. What only looks like one
 * belongs to the fact: "R2-D2", "Audi R8".
 */
export function sanitizeGroupMemoryContent(
  text: string,
  names: ReadonlyMap<string, string>,
): string {
  const nameIds = (words: string) => {
    const ids = words.toLowerCase().split('-');
    return ids.every((id) => names.has(id)) ? ids.map((id) => names.get(id)).join('-') : words;
  };
  return toOneLine(
    text
      .replace(/[(（]\s*(r\d+)\s*[)）]/gi, (all, id: string) =>
        names.has(id.toLowerCase()) ? '' : all,
      )
      .replace(/[\w-]+/g, nameIds),
  );
}
