import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { atomStore, callParamsAtom } from '@/core/state';
import type { Contact, EndedCall } from '@/model';
import type { CallEndResult } from '../run';
import { formatCallDuration } from '../session';

/**
 * Setting `callParamsAtom` adds the record to a queue, and does not overwrite earlier records.
 * `postMessagesAboutEndedCalls` then moves the records from the queue to the chats.
 */
const queueCallRecord = (record: EndedCall): void => atomStore.set(callParamsAtom, record);

/**
 * Returns a function that waits until the call has ended, and then adds a record with a transcript
 * to the chat.
 */
export function useAddCallRecord(
  contact: Contact,
): (ending: Promise<CallEndResult>) => Promise<void> {
  const { profile } = useProfile();
  // Keep the signal of the user who started the call. After the call, `getSessionSignal` may return
  // the signal of the next user.
  const [signOutSignal] = useState(getSessionSignal);
  return async (ending) => {
    const result = await ending;
    // After a sign-out, add no record, since it would appear in the next user's chats.
    if (signOutSignal.aborted) return;
    queueCallRecord({
      contactId: contact.id,
      callRecordAction: {
        type: 'call_record',
        callId: result.sessionId,
        aiConversationId: result.conversationId,
        status: result.wasConnected ? 'connected' : 'cancelled',
        durationSec: result.duration,
        durationText: formatCallDuration(result.duration),
        endedAt: getServerTime(),
      },
      transcriptText: formatTranscript(result, profile.name, contact.name) || undefined,
    });
  };
}

function formatTranscript(
  { userId = '', transcript }: CallEndResult,
  userName: string,
  roleName: string,
): string {
  // The transcript may also contain the user under other ids, such as the id in Tascal, the sibling
  // app. Replace these ids with the user's id in the call's room.
  const userIds = new Set([userId, getUserId(), getTascalId()]);
  const entries = transcript.map((entry) =>
    userIds.has(entry.sender) ? { ...entry, sender: userId } : entry,
  );
  return formatTranscriptText(entries, userId, userName, roleName);
}
