import type { LocalMessage } from '@/model';

/**
 * Contains the ids of messages that the user has recalled. Replies to these messages must not be
 * shown.
 */
interface MessagesRecalledByUser {
  suppressedTriggerIds: Set<string>;
}

export const createGenerationGuardState = (): MessagesRecalledByUser => ({
  suppressedTriggerIds: new Set(),
});

/** Returns the id of the user's last message, to which the next reply responds. */
export const getGenerationTriggerUserMessageId = (
  messages: readonly LocalMessage[],
): string | undefined => messages.findLast(({ role }) => role === 'user')?.id;

export function suppressGenerationForUserMessage(
  { suppressedTriggerIds }: MessagesRecalledByUser,
  userMessageId: string,
): void {
  suppressedTriggerIds.add(userMessageId);
}

export const isGenerationSuppressed = (
  { suppressedTriggerIds }: MessagesRecalledByUser,
  userMessageId: string | undefined,
): boolean => userMessageId !== undefined && suppressedTriggerIds.has(userMessageId);
