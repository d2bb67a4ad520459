import type { AiJobResult, AiTextJob } from '../../chatJob';
import { countAnsweredMessages } from '../countAnsweredMessages';
import { findGroupChatFailureToSimulate } from './groupChatFailuresToSimulate';
import { extractMemoriesFromUserMessages } from './extractMemoriesFromUserMessages';
import { composeGroupDialogue } from './composeGroupDialogue';
import { parseGroupPrompt } from './parseGroupPrompt';
import { formatGroupReplyAsXml } from './formatGroupReplyAsXml';

interface ComposedGroupReply {
  result: AiJobResult;
  /** All sentences of the roles, one per line. */
  spokenText: string;
  /** The texts of the user's messages that this reply or an earlier reply answers. */
  answeredTexts: string[];
}

/**
 * Writes one reply for all roles of a group. To avoid repetition, the caller passes what the roles
 * have said earlier, and which of the user's messages are already answered.
 */
export function composeGroupReply(
  job: AiTextJob,
  earlierSpokenText = '',
  answeredTexts: string[] = [],
): ComposedGroupReply {
  const prompt = parseGroupPrompt(job);
  const texts = prompt.messages.map(({ text }) => text);
  const bad = findGroupChatFailureToSimulate(texts.at(-1) ?? '');
  if (bad) return { result: bad, spokenText: '', answeredTexts: [] };
  const shown = prompt.spokenBefore.map(({ sentence }) => sentence).join('\n');
  const count = countAnsweredMessages(texts, answeredTexts, prompt.patterns);
  const turns = composeGroupDialogue(
    { ...prompt, messages: prompt.messages.slice(count) },
    `${earlierSpokenText}\n${shown}`,
  );
  const memories = prompt.wantsMemories
    ? extractMemoriesFromUserMessages(prompt, turns)
    : undefined;
  return {
    result: { status: 'completed', completion: formatGroupReplyAsXml(turns, memories) },
    spokenText: turns.flatMap(({ sentences }) => sentences).join('\n'),
    answeredTexts: texts,
  };
}
