import { callParamsAtom } from '@/core/state';
import { sendUserMessagesToChat } from '../sending/sendUserMessagesToChat';
import { addCallSummariesToRoleMemories } from './addCallSummariesToRoleMemories';
import { storeUnsummarizedCall } from './unsummarizedCalls';
import { dequeueItemsOfLoadedContacts } from './dequeueItemsOfLoadedContacts';

/**
 * Posts ended calls to their chats. Roles do not reply to calls, but get a memory of each answered
 * call.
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
