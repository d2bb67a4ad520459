import type { ChatJob, JobResult } from '../../chatJob';
import { countAnsweredMessages } from '../countAnsweredMessages';
import { findRequestedGroupFailure } from './groupFailureRequests';
import { composeMemories } from './composeMemories';
import { composeRound } from './composeRound';
import { readGroupPrompt } from './readGroupPrompt';
import { writeGroupReply } from './writeGroupReply';

interface GroupAnswer {
  result: JobResult;
  /** All sentences of the roles, one per line. */
  spokenText: string;
  /** The user's messages that this reply has answered. */
  answered: string[];
}

/**
 * Writes one reply for all roles of a group. `said` contains the roles' earlier sentences.
 * `answered` contains the user's messages that the last reply has answered.
 */
export function answerGroup(job: ChatJob, said = '', answered: string[] = []): GroupAnswer {
  const situation = readGroupPrompt(job);
  const texts = situation.messages.map(({ text }) => text);
  const bad = findRequestedGroupFailure(texts.at(-1) ?? '');
  if (bad) return { result: bad, spokenText: '', answered: [] };
  const shown = situation.spokenBefore.map(({ sentence }) => sentence).join('\n');
  const count = countAnsweredMessages(texts, answered, situation.patterns);
  const turns = composeRound(
    { ...situation, messages: situation.messages.slice(count) },
    `${said}\n${shown}`,
  );
  const memories = situation.wantsMemories ? composeMemories(situation, turns) : undefined;
  return {
    result: { status: 'completed', completion: writeGroupReply(turns, memories) },
    spokenText: turns.flatMap(({ sentences }) => sentences).join('\n'),
    answered: texts,
  };
}
