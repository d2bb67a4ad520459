import { createSpeakerResolver } from './speakers';
import type { GroupDirectorOutput, RoundMember } from './types';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';

/** What the history calls the user, for whom nobody speaks. */
const USER = '使用者';

/** What may stand around a name, from the outside in: "- **Mio (smiles)**", "[Mio]". */
const AROUND_NAMES = [
  /^(?:[-–—•]|\d+\.)\s*/,
  // No more marks than there can be: a search for the last of many takes a model's oddity ages.
  /^\*{1,3}|\*{1,3}$/g,
  /[（(][^（()）]*[)）]$/,
  /^[[【「]|[\]】」]$/g,
];

/** Marks of the asked form, which nobody says, and what is to be remembered, which comes last. */
const MARKUP =
  /<\/?(?:answer|output|reply|response|sentence|turns?)\b[^<>]*>|<memor(?:y|ies)\b[^]*/g;

/** What stands before the colon, with and without what may be around a name, and the words after it. */
function splitLine(line: string): { names: string[]; words: string } | undefined {
  const colon = line.search(/[:：]/);
  if (colon < 0) return undefined;
  const names = [line.slice(0, colon).trim()];
  for (const around of AROUND_NAMES) names.push(names.at(-1)!.replace(around, '').trim());
  const words = line.slice(colon + 1).trim();
  // "**Mio:** hi"
  const isLeftOpen = /^\*+[^\s*]/.test(names[1]!) && !names[1]!.endsWith('*');
  return { names, words: isLeftOpen ? words.replace(/^\*+/, '') : words };
}

/** A reply that goes on as the history is written: in lines that begin with who speaks. */
export function readScript(text: string, members: readonly RoundMember[]): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerResolver(members);
  const turns: { speakerId?: string; sentences: string[] }[] = [];
  for (const line of text.replace(MARKUP, '\n').split('\n')) {
    const spoken = splitLine(line);
    const speakerId = spoken?.names.map(resolveSpeakerId).find(Boolean);
    if (spoken && (speakerId || spoken.names.includes(USER)))
      turns.push({ speakerId, sentences: [spoken.words] });
    else turns.at(-1)?.sentences.push(line);
  }
  return sanitizeDirectorOutput({ turns }, members);
}
