import { memoizeUntilSignOut } from '@/core/events';
import type { Contact, LocalMessage } from '@/model';
import {
  transformActionsForUiMessages,
  type VoiceSetupHintPlacement,
} from '../../reply/uiMessages';
import type { ActionWithMessageId } from '../delivery/replyMessageIds';

/** The time of the newest message that `createReplyMessages` has created for each role. */
const getNewestMessageTimes = memoizeUntilSignOut(() => new Map<string, number>());

/**
 * Creates the messages of a reply. Their times are later than the times of all earlier messages,
 * even if the clock of another device is ahead.
 */
export function createReplyMessages(
  contact: Contact,
  actions: readonly ActionWithMessageId[],
  earlierMessages: readonly LocalMessage[],
  voiceGuide?: VoiceSetupHintPlacement,
): LocalMessage[] {
  const newestTimes = getNewestMessageTimes();
  const lastTime = Math.max(
    newestTimes.get(contact.id) ?? 0,
    earlierMessages.at(-1)?.createdAt ?? 0,
  );
  const blockedWhenSent = contact.blockedByUser ?? false;
  const messages = transformActionsForUiMessages(blockedWhenSent, actions, voiceGuide, lastTime);
  const newestMessage = messages.at(-1);
  if (newestMessage) newestTimes.set(contact.id, newestMessage.createdAt);
  return messages;
}
