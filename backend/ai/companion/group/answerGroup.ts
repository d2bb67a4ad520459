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
  /** The texts of the user's messages that this reply has answered. */
  answered: string[];
}

/**
 * Writes one reply for all roles of a group. `said` contains the roles' earlier sentences.
 * `answered` contains the texts of the user's messages that the last reply has answered.
 */
export function answerGroup(job: ChatJob, said = '', answered: string[] = []): GroupAnswer {
  const prompt = readGroupPrompt(job);
  const texts = prompt.messages.map(({ text }) => text);
  const bad = findRequestedGroupFailure(texts.at(-1) ?? '');
  if (bad) return { result: bad, spokenText: '', answered: [] };
  const shown = prompt.spokenBefore.map(({ sentence }) => sentence).join('\n');
  const count = countAnsweredMessages(texts, answered, prompt.patterns);
  const turns = composeRound(
    { ...prompt, messages: prompt.messages.slice(count) },
    `${said}\n${shown}`,
  );
  const memories = prompt.wantsMemories ? composeMemories(prompt, turns) : undefined;
  return {
    result: { status: 'completed', completion: writeGroupReply(turns, memories) },
    spokenText: turns.flatMap(({ sentences }) => sentences).join('\n'),
    answered: texts,
  };
}
