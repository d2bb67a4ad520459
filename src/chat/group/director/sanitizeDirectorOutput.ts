import { withoutCopy } from '@/ai/reply/withoutCopy';
import { withoutSpeaker } from '@/ai/reply/withoutSpeaker';
import { toFields } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { sanitizeGroupMemoryContent, toOneLine } from '../memories';
import { GROUP_DIRECTOR_MAX_TURNS } from './directorLimits';
import { buildShortSpeakerNameMap, createSpeakerResolver } from './speakers';
import type { GroupDirectorOutput, GroupTurn, RoundMember } from './types';

const toList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** What somebody says, under whatever name it stands. */
function readSentences(said: unknown): string[] {
  if (typeof said === 'string') return [toOneLine(said)].filter(Boolean);
  if (Array.isArray(said)) return said.flatMap(readSentences);
  const { sentences, sentence, content, text } = toFields(said);
  const words = sentences ?? sentence ?? content ?? text;
  return words ? readSentences(words) : [];
}

/** Who speaks, or remembers, under whatever name that stands. */
const getSpeaker = ({ speakerId, speaker_id, speaker, name }: Record<string, unknown>): unknown =>
  speakerId ?? speaker_id ?? speaker ?? name;

/** The turns of a reply. In JSON, each model puts other objects and lists around them. */
export function gatherTurns(output: unknown): Record<string, unknown>[] {
  const { memories, memory, ...fields } = toFields(output);
  const isTurn = getSpeaker(fields) !== undefined && readSentences(fields).length > 0;
  return isTurn ? [fields] : Object.values(fields).flatMap(gatherTurns);
}

/** A speaker that is no id may be somebody's name or words, which are not logged. */
const describeSpeaker = (speakerId: unknown): string =>
  typeof speakerId === 'string' && /^\s*r\d+\s*$/i.test(speakerId) ? speakerId : typeof speakerId;

/** As the history tells what a message answers. */
const QUOTE = /^\[引用.*?」\]\s*/;

/** What members of the round say and remember, out of a reply that may hold anything. */
export function sanitizeDirectorOutput(
  output: unknown,
  members: readonly RoundMember[],
): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerResolver(members);

  const turns: GroupTurn[] = [];
  for (const turn of gatherTurns(output)) {
    const speaker = getSpeaker(turn);
    const speakerId = resolveSpeakerId(speaker);
    if (!speakerId) {
      const told = describeSpeaker(speaker);
      logger.warning('[group] runGroupRound dropped invalid speakerId', told);
      continue;
    }
    const { name = '' } = members.find(({ roleId }) => roleId === speakerId) ?? {};
    // As the history is written: "Mio：嗨".
    const sentences = readSentences(turn)
      .map((sentence) => withoutSpeaker(sentence, name).replace(QUOTE, ''))
      .filter(Boolean);
    if (sentences.length > 0) turns.push({ speakerId, sentences });
  }

  const names = buildShortSpeakerNameMap(members);
  const memories = toList(toFields(output).memories).flatMap((memory) => {
    const { content, ...fields } = toFields(memory);
    const roleId = resolveSpeakerId(getSpeaker(fields));
    const fact = typeof content === 'string' ? sanitizeGroupMemoryContent(content, names) : '';
    return roleId && fact ? [{ speakerId: roleId, content: fact }] : [];
  });
  return { turns: withoutCopy(turns).slice(0, GROUP_DIRECTOR_MAX_TURNS), memories };
}
