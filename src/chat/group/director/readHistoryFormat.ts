import { createSpeakerResolver } from './speakers';
import type { GroupDirectorOutput, RoundMember } from './types';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';

/** The name of the user in the history. Lines with this name are ignored. */
const USER_NAME = '使用者';

/** Marks that models write around a name, from the outside in: "- **Mio (smiles)**", "[Mio]". */
const NAME_DECORATIONS = [
  /^(?:[-–—•]|\d+\.)\s*/,
  // At most three asterisks. An unlimited pattern takes very long if a model repeats them.
  /^\*{1,3}|\*{1,3}$/g,
  /[（(][^（()）]*[)）]$/,
  /^[[【「]|[\]】」]$/g,
];

/** Tags that the prompt asks for, and the memories at the end of the reply. */
const MARKUP =
  /<\/?(?:answer|output|reply|response|sentence|turns?)\b[^<>]*>|<memor(?:y|ies)\b[^]*/g;

/**
 * Splits a line at its first colon. Returns the name before it, with and without surrounding marks,
 * and the text after it.
 */
function splitLine(line: string): { names: string[]; text: string } | undefined {
  const colon = line.search(/[:：]/);
  if (colon < 0) return undefined;
  const names = [line.slice(0, colon).trim()];
  for (const decoration of NAME_DECORATIONS)
    names.push(names.at(-1)!.replace(decoration, '').trim());
  const text = line.slice(colon + 1).trim();
  // The closing asterisks come after the colon: "**Mio:** hi".
  const hasUnclosedAsterisks = /^\*+[^\s*]/.test(names[1]!) && !names[1]!.endsWith('*');
  return { names, text: hasUnclosedAsterisks ? text.replace(/^\*+/, '') : text };
}

/**
 * Reads a reply that has the format of the history: each line begins with the name of its speaker.
 */
export function readHistoryFormat(
  reply: string,
  members: readonly RoundMember[],
): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerResolver(members);
  const turns: { speakerId?: string; sentences: string[] }[] = [];
  for (const line of reply.replace(MARKUP, '\n').split('\n')) {
    const splitResult = splitLine(line);
    const speakerId = splitResult?.names.map(resolveSpeakerId).find(Boolean);
    const isFromUser = splitResult?.names.includes(USER_NAME);
    if (splitResult && (speakerId || isFromUser)) {
      turns.push({ speakerId, sentences: [splitResult.text] });
    } else {
      // The line continues what the last speaker says.
      turns.at(-1)?.sentences.push(line);
    }
  }
  return sanitizeDirectorOutput({ turns }, members);
}
