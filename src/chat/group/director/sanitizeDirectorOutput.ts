import { removeSecondCopyOfReply } from '@/ai/reply/removeSecondCopyOfReply';
import { removeSpeakerName } from '@/ai/reply/removeSpeakerName';
import { toObjectOrEmpty } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { sanitizeGroupMemoryContent, toOneLine } from '../memories';
import { GROUP_DIRECTOR_MAX_TURNS } from './directorLimits';
import { buildShortSpeakerNameMap, createSpeakerIdResolver } from './speakers';
import type { GroupDirectorOutput, GroupMemberIdAndName, SpeakerTurn } from './types';

const toArrayOrEmpty = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/**
 * Returns the sentences that a group member says in one turn of the AI's reply. Accepts several
 * formats, because AI models use different names for the field with the sentences.
 */
function readSentences(turn: unknown): string[] {
  if (typeof turn === 'string') return [toOneLine(turn)].filter(Boolean);
  if (Array.isArray(turn)) return turn.flatMap(readSentences);
  const { sentences, sentence, content, text } = toObjectOrEmpty(turn);
  const words = sentences ?? sentence ?? content ?? text;
  return words ? readSentences(words) : [];
}

/**
 * Returns the speaker of a turn or a memory. Models use different names for the speaker's field.
 */
const getSpeaker = ({ speakerId, speaker_id, speaker, name }: Record<string, unknown>): unknown =>
  speakerId ?? speaker_id ?? speaker ?? name;

/**
 * Finds all turns in a parsed reply: objects with a speaker and sentences. Searches all levels of
 * the reply, because models nest the turns in different ways.
 */
export function findSpeakerTurns(uncheckedReply: unknown): Record<string, unknown>[] {
  const { memories, memory, ...fields } = toObjectOrEmpty(uncheckedReply);
  const isTurn = getSpeaker(fields) !== undefined && readSentences(fields).length > 0;
  return isTurn ? [fields] : Object.values(fields).flatMap(findSpeakerTurns);
}

/**
 * Describes an unknown speaker for the log. Only short ids, such as "r1", are logged unchanged,
 * since other values may be private names or texts.
 */
const describeSpeakerForLog = (speakerId: unknown): string =>
  typeof speakerId === 'string' && /^\s*r\d+\s*$/i.test(speakerId) ? speakerId : typeof speakerId;

/**
 * Matches the prefix of quoted messages in the history, which some models copy into their replies.
 */
const QUOTE_PREFIX = /^\[引用.*?」\]\s*/;

/** Validates a parsed reply, which may contain anything. Returns the valid turns and memories. */
export function sanitizeDirectorOutput(
  uncheckedReply: unknown,
  members: readonly GroupMemberIdAndName[],
): GroupDirectorOutput {
  const resolveSpeakerId = createSpeakerIdResolver(members);

  const turns: SpeakerTurn[] = [];
  for (const turn of findSpeakerTurns(uncheckedReply)) {
    const speaker = getSpeaker(turn);
    const speakerId = resolveSpeakerId(speaker);
    if (!speakerId) {
      const loggedSpeaker = describeSpeakerForLog(speaker);
      logger.warning('[group] runGroupRound dropped invalid speakerId', loggedSpeaker);
      continue;
    }
    const { name = '' } = members.find(({ roleId }) => roleId === speakerId) ?? {};
    // Remove the speaker's name before a sentence, as in "Mio：嗨". Some models copy this format from
    // the history.
    const sentences = readSentences(turn)
      .map((sentence) => removeSpeakerName(sentence, name).replace(QUOTE_PREFIX, ''))
      .filter(Boolean);
    if (sentences.length > 0) turns.push({ speakerId, sentences });
  }

  const names = buildShortSpeakerNameMap(members);
  const memories = toArrayOrEmpty(toObjectOrEmpty(uncheckedReply).memories).flatMap((memory) => {
    const { content, ...fields } = toObjectOrEmpty(memory);
    const roleId = resolveSpeakerId(getSpeaker(fields));
    const fact = typeof content === 'string' ? sanitizeGroupMemoryContent(content, names) : '';
    return roleId && fact ? [{ speakerId: roleId, content: fact }] : [];
  });
  return { turns: removeSecondCopyOfReply(turns).slice(0, GROUP_DIRECTOR_MAX_TURNS), memories };
}
