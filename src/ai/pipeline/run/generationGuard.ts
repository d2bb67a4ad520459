import type { LocalMessage } from '@/model';

/** Ids of the user's messages whose replies must not appear any more. */
interface GenerationGuardState {
  suppressedTriggerIds: Set<string>;
}

export const createGenerationGuardState = (): GenerationGuardState => ({
  suppressedTriggerIds: new Set(),
});

/** Returns the id of the user's last message, which a reply to this chat answers. */
export const getGenerationTriggerUserMessageId = (
  messages: readonly LocalMessage[],
): string | undefined => messages.findLast(({ role }) => role === 'user')?.id;

export function suppressGenerationForUserMessage(
  { suppressedTriggerIds }: GenerationGuardState,
  userMessageId: string,
): void {
  suppressedTriggerIds.add(userMessageId);
}

export const isGenerationSuppressed = (
  { suppressedTriggerIds }: GenerationGuardState,
  userMessageId: string | undefined,
): boolean => userMessageId !== undefined && suppressedTriggerIds.has(userMessageId);
