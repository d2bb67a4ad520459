import { createSpeakerIdResolver } from './speakers';
import type { GroupDirectorOutput, GroupMemberIdAndName } from './types';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';

/**
 * The user's name in the history. The model must not speak for the user, so lines with this name
 * are ignored.
 */
const USER_NAME_IN_HISTORY = '使用者';

/**
 * Characters that models put around a name, from the outermost to the innermost: "- **Mio
 * (smiles)**", "[Mio]".
 */
const NAME_DECORATION_PATTERNS = [
  /^(?:[-–—•]|\d+\.)\s*/,
  // Remove at most three asterisks at each end. Without this limit, the pattern would be very slow
  // for texts with many asterisks.
  /^\*{1,3}|\*{1,3}$/g,
  /[（(][^（()）]*[)）]$/,
  /^[[【「]|[\]】」]$/g,
];

/**
 * Matches what is removed from a reply before parsing: tags such as `<answer>`, and the memories at
 * the end.
 */
const MARKUP_PATTERN =
  /<\/?(?:answer|output|reply|response|sentence|turns?)\b[^<>]*>|<memor(?:y|ies)\b[^]*/g;

/**
 * Splits a line such as "**Mio (smiles)**: hi" into the speaker's name and the text. `names` are
 * the possible forms of the name: "**Mio (smiles)**", "Mio (smiles)" and "Mio".
 */
function parseSpeakerNamesAndText(line: string): { names: string[]; text: string } | undefined {
  const colon = line.search(/[:：]/);
  if (colon < 0) return undefined;
  const names = [line.slice(0, colon).trim()];
  for (const decoration of NAME_DECORATION_PATTERNS)
    names.push(names.at(-1)!.replace(decoration, '').trim());
  const text = line.slice(colon + 1).trim();
  // In "**Mio:** hi", the closing asterisks of the name follow the colon. Remove them from the
  // text.
  const hasUnclosedAsterisks = /^\*+[^\s*]/.test(names[1]!) && !names[1]!.endsWith('*');
  return { names, text: hasUnclosedAsterisks ? text.replace(/^\*+/, '') : text };
}

/**
 * Parses a reply whose lines begin with the name of the speaker, such as "Mio: hi". The chat
 * history in the prompt has the same format.
 */
export function parseReplyLinesWithSpeakerNames(
  reply: string,
  members: readonly GroupMemberIdAndName[],
): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerIdResolver(members);
  const turns: { speakerId?: string; sentences: string[] }[] = [];
  for (const line of reply.replace(MARKUP_PATTERN, '\n').split('\n')) {
    const splitResult = parseSpeakerNamesAndText(line);
    const speakerId = splitResult?.names.map(resolveSpeakerId).find(Boolean);
    const isFromUser = splitResult?.names.includes(USER_NAME_IN_HISTORY);
    if (splitResult && (speakerId || isFromUser)) {
      turns.push({ speakerId, sentences: [splitResult.text] });
    } else {
      // A line without a name continues the text of the last speaker.
      turns.at(-1)?.sentences.push(line);
    }
  }
  return sanitizeDirectorOutput({ turns }, members);
}
