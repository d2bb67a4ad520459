import type { ChatJob, JobResult } from '../../chatJob';
import { findBadGroupAnswer } from './badGroupAnswers';
import { composeMemories } from './composeMemories';
import { composeTalk } from './composeTalk';
import { readGroupPrompt } from './readGroupPrompt';
import { writeReply } from './writeReply';

/** Answers for all roles of a group. `said` is what they have said, as far as it is known. */
export function answerGroup(job: ChatJob, said = ''): { result: JobResult; spoken: string } {
  const situation = readGroupPrompt(job);
  const bad = findBadGroupAnswer(situation.messages.at(-1)?.words ?? '');
  if (bad) return { result: bad, spoken: '' };
  const shown = situation.spoken.map(({ sentence }) => sentence).join('\n');
  const turns = composeTalk(situation, `${said}\n${shown}`);
  const memories = situation.wantsMemories ? composeMemories(situation, turns) : undefined;
  return {
    result: { status: 'completed', completion: writeReply(turns, memories) },
    spoken: turns.flatMap(({ sentences }) => sentences).join('\n'),
  };
}
