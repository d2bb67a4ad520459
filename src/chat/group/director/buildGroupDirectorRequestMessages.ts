import type { AiRequestMessage } from '@/ai';
import { buildGroupContextPrompt, buildGroupCurrentTurnPrompt } from './contextPrompt';
import { getGroupDirectorCurrentInfo } from './currentInfoPrompt';
import { splitGroupCurrentTurn } from './currentTurn';
import { getGroupDirectorPrompt } from './directorPrompt';
import { buildMemberBriefs } from './memberBriefs';
import type { GroupContextMessage, GroupMemberIdAndName } from './types';

interface GroupReplyPromptInputs {
  members: readonly GroupMemberIdAndName[];
  context: readonly GroupContextMessage[];
  enableMemories?: boolean;
  /** Whether the model also returns facts from this round for the members to remember. */
  extractMemories?: boolean;
}

/** Builds the prompt for one round, in which the AI writes the next messages of several members. */
export function buildGroupDirectorRequestMessages({
  members,
  context,
  enableMemories = false,
  extractMemories = true,
}: GroupReplyPromptInputs): AiRequestMessage[] {
  const { historyContext, currentTurnContext } = splitGroupCurrentTurn(context);
  const userMessages = [
    buildGroupContextPrompt(historyContext),
    buildGroupCurrentTurnPrompt(currentTurnContext),
    getGroupDirectorCurrentInfo(enableMemories ? { extractMemories } : undefined),
  ].filter(Boolean);
  return [
    {
      role: 'system',
      content: getGroupDirectorPrompt(buildMemberBriefs(members), { enableMemories }),
    },
    ...userMessages.map((content): AiRequestMessage => ({ role: 'user', content })),
  ];
}
