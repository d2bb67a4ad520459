import { toFields } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { sanitizeGroupMemoryContent, toOneLine } from '../memories';
import { GROUP_DIRECTOR_MAX_TURNS } from './directorLimits';
import { buildShortSpeakerNameMap, createSpeakerResolver } from './speakers';
import type { GroupDirectorOutput, GroupTurn, RoundMember } from './types';

const toList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** A speaker that is no id may be somebody's name or words, which are not logged. */
const describeSpeaker = (speakerId: unknown): string =>
  typeof speakerId === 'string' && /^\s*r\d+\s*$/i.test(speakerId) ? speakerId : typeof speakerId;

/** What members of the round say and remember, out of a reply that may hold anything. */
export function sanitizeDirectorOutput(
  output: unknown,
  members: readonly RoundMember[],
): GroupDirectorOutput {
  const raw = toFields(output);
  if (!Array.isArray(raw.turns)) return { turns: [], memories: [] };
  const resolveSpeakerId = createSpeakerResolver(members);

  const turns: GroupTurn[] = [];
  for (const turn of raw.turns.map(toFields)) {
    if (turns.length === GROUP_DIRECTOR_MAX_TURNS) break;
    const speakerId = resolveSpeakerId(turn.speakerId);
    if (!speakerId) {
      const told = describeSpeaker(turn.speakerId);
      logger.warning('[group] runGroupRound dropped invalid speakerId', told);
      continue;
    }
    const sentences = toList(turn.sentences)
      .map((sentence) => (typeof sentence === 'string' ? toOneLine(sentence) : ''))
      .filter(Boolean);
    if (sentences.length > 0) turns.push({ speakerId, sentences });
  }

  const names = buildShortSpeakerNameMap(members);
  const memories = toList(raw.memories).flatMap((memory) => {
    const { speakerId, content } = toFields(memory);
    const roleId = resolveSpeakerId(speakerId);
    const fact = typeof content === 'string' ? sanitizeGroupMemoryContent(content, names) : '';
    return roleId && fact ? [{ speakerId: roleId, content: fact }] : [];
  });
  return { turns, memories };
}
