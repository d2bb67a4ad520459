import { createSpeakerResolver } from './speakers';
import type { GroupDirectorOutput, RoundMember } from './types';
import { sanitizeDirectorOutput } from './sanitizeDirectorOutput';

/** What the history calls the user, for whom nobody speaks. */
const USER = '使用者';

const SPOKEN_LINE = /^[\s*]*([^:：]+?)[\s*]*[:：][\s*]*(.*)$/;

/** A reply that goes on as the history is written: in lines that begin with who speaks. */
export function readScript(text: string, members: readonly RoundMember[]): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerResolver(members);
  const turns: { speakerId?: string; sentences: string[] }[] = [];
  for (const line of text.split('\n')) {
    const [, name, words = ''] = SPOKEN_LINE.exec(line) ?? [];
    const speakerId = resolveSpeakerId(name);
    if (speakerId || name === USER) turns.push({ speakerId, sentences: [words] });
    else turns.at(-1)?.sentences.push(line);
  }
  return sanitizeDirectorOutput({ turns }, members);
}
