import { createSpeakerResolver } from './speakers';
import type { GroupDirectorOutput, RoundMember } from './types';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';

/** What the history calls the user, for whom nobody speaks. */
const USER = '使用者';

/** A mark of a list, as the history has it. */
const BULLET = /^\s*(?:[-–—•]|\d\.)\s*/;

const TAG = /^\s*<[^<>]*>\s*$/;

/** The name and the words of a line. The name may be marked: "**Mio:** hi", "* Mio: hi", "[Mio]: hi". */
function splitLine(line: string): { name: string; words: string } | undefined {
  const colon = line.search(/[:：]/);
  if (colon < 0) return undefined;
  const speaker = line.slice(0, colon).replace(BULLET, '').trim();
  const words = line.slice(colon + 1).trim();
  const isLeftOpen = /^\*+[^\s*]/.test(speaker) && !speaker.endsWith('*');
  return {
    // No more marks than there can be: a search for the last of many takes a model's oddity ages.
    name: speaker
      .replace(/^[*[【「]{1,3}/, '')
      .replace(/[*\]】」]{1,3}$/, '')
      .trim(),
    words: isLeftOpen ? words.replace(/^\*+/, '') : words,
  };
}

/** A reply that goes on as the history is written: in lines that begin with who speaks. */
export function readScript(text: string, members: readonly RoundMember[]): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerResolver(members);
  const turns: { speakerId?: string; sentences: string[] }[] = [];
  for (const line of text.split('\n').filter((written) => !TAG.test(written))) {
    const spoken = splitLine(line);
    // Some say more of who speaks: "Mio (r1)", "Mio (smiles)".
    const speakerId =
      resolveSpeakerId(spoken?.name) ?? resolveSpeakerId(spoken?.name.replace(/\s?[（(].*/, ''));
    if (spoken && (speakerId || spoken.name === USER))
      turns.push({ speakerId, sentences: [spoken.words] });
    else turns.at(-1)?.sentences.push(line);
  }
  return sanitizeDirectorOutput({ turns }, members);
}
