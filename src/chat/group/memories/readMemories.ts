import { decodeXmlEntities } from '@/roles/official/xmlEntities';

/** A fact that one member of the group should remember. */
export interface GroupMemory {
  speakerId: string;
  content: string;
}

const MIN_MEMORY_LENGTH = 6;
const MAX_MEMORIES_PER_REPLY = 3;

export const toOneLine = (text: string): string => text.replace(/\s+/g, ' ').trim();

/**
 * Returns the text of an XML element. Decodes entities such as `&lt;` last. Otherwise, a decoded
 * "<" could be mistaken for markup.
 */
export const readXmlElementText = (body: string): string =>
  decodeXmlEntities(toOneLine(body.replace(/<!\[CDATA\[|\]\]>/g, '')));

/** Some models write "speaker" or "speaker_id" instead of "speakerId". */
const SPEAKER_ATTRIBUTE_PATTERN = /\sspeaker(?:_?id)?\s*=\s*(["'])([^"']*)\1/i;

/**
 * Finds the turns or memories in a reply, with their speakers. Closing tags may be missing. If the
 * reply is cut off, the last turn is kept, but the last memory is dropped, since half a fact may be
 * wrong.
 */
export function parseXmlElementsWithSpeaker(
  name: 'turn' | 'memory',
  text: string,
): { speakerId: string; body: string }[] {
  const elementStart = new RegExp(`(?=<${name}\\b)`);
  return text.split(elementStart).flatMap((part, index, { length }) => {
    const start = part.indexOf('>') + 1;
    const speakerId = SPEAKER_ATTRIBUTE_PATTERN.exec(part.slice(0, start))?.[2];
    if (speakerId === undefined || !part.startsWith(`<${name}`)) return [];
    const end = part.indexOf(`</${name}>`, start);
    if (end >= 0) return { speakerId, body: part.slice(start, end) };
    const isUsable = index < length - 1 || name === 'turn';
    return isUsable ? { speakerId, body: part.slice(start) } : [];
  });
}

/**
 * Reads the members' memories from a reply of the AI. `speakerId` is usually a short id such as
 * "r1", but can also be a name.
 */
export const parseMemoryXml = (text: string): GroupMemory[] =>
  parseXmlElementsWithSpeaker('memory', text)
    .map(({ speakerId, body }) => ({ speakerId, content: readXmlElementText(body) }))
    .filter(({ content }) => content.length >= MIN_MEMORY_LENGTH)
    .slice(0, MAX_MEMORIES_PER_REPLY);

/**
 * Replaces the short ids of members, such as "r1", with their names, since the same id may mean a
 * different member in the next request. Keeps words in which only a part is a short id, such as
 * "R2-D2".
 */
export function sanitizeGroupMemoryContent(
  text: string,
  names: ReadonlyMap<string, string>,
): string {
  const replaceIds = (words: string) => {
    const ids = words.toLowerCase().split('-');
    return ids.every((id) => names.has(id)) ? ids.map((id) => names.get(id)).join('-') : words;
  };
  return toOneLine(
    text
      .replace(/[(（]\s*(r\d+)\s*[)）]/gi, (all, id: string) =>
        names.has(id.toLowerCase()) ? '' : all,
      )
      .replace(/[\w-]+/g, replaceIds),
  );
}
