import type { EndedCall } from '@/model';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';
import { addPendingCallMemory } from './pendingCallMemories';
import { writePendingCallMemories } from './writePendingCallMemories';

/**
 * Adds a message about each call to the role's chat. The role does not reply to this message, but
 * gets a memory of the call if the call was answered.
 */
export function postMessagesAboutEndedCalls(calls: EndedCall[]): void {
  for (const call of calls) {
    const { contactId, callRecordAction } = call;
    const { messages, stored } = sendUserMessagesToChat(
      contactId,
      [JSON.stringify(callRecordAction)],
      { owesReply: false },
    );
    if (callRecordAction.status !== 'connected') continue;
    // Store the transcript now, in case the app closes before the memory is written.
    addPendingCallMemory({ messageId: messages[0]!.id, params: call });
    void stored.then(writePendingCallMemories);
  }
}
