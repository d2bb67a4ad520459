import { callParamsAtom } from '@/core/state';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';
import { addCallSummariesToRoleMemories } from './addCallSummariesToRoleMemories';
import { storeUnsummarizedCall } from './unsummarizedCalls';
import { dequeueItemsOfLoadedContacts } from './dequeueItemsOfLoadedContacts';

/**
 * Adds a message about each ended call to the role's chat. The role does not reply to this message,
 * but gets a memory of the call if the call was answered.
 */
export function postMessagesAboutEndedCalls(): void {
  for (const params of dequeueItemsOfLoadedContacts(callParamsAtom)) {
    const { contactId, callRecordAction: call } = params;
    const { messages, stored } = sendUserMessagesToChat(contactId, [JSON.stringify(call)], {
      owesReply: false,
    });
    if (call.status !== 'connected') continue;
    // The next step writes the role's memory of the call. Store the transcript first, in case the
    // app closes before the memory is written.
    storeUnsummarizedCall({ messageId: messages[0]!.id, params });
    void stored.then(addCallSummariesToRoleMemories);
  }
}
