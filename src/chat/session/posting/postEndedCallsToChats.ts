import { callParamsAtom } from '@/core/state';
import { postToChat } from '../sending/postToChat';
import { addMissingCallMemories } from './addMissingCallMemories';
import { storeUnsummarizedCall } from './unsummarizedCalls';
import { takeItemsForKnownRoles } from './takeItemsForKnownRoles';

/**
 * Posts ended calls to their chats. Roles do not reply to calls, but get a memory of each answered
 * call.
 */
export function postEndedCallsToChats(): void {
  for (const params of takeItemsForKnownRoles(callParamsAtom)) {
    const { contactId, callRecordAction: call } = params;
    const { messages, stored } = postToChat(contactId, [JSON.stringify(call)], {
      owesReply: false,
    });
    if (call.status !== 'connected') continue;
    // The next step writes the role's memory of the call. Store the transcript first, in case the
    // app closes before the memory is written.
    storeUnsummarizedCall({ messageId: messages[0]!.id, params });
    void stored.then(addMissingCallMemories);
  }
}
