import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { atomStore, callParamsAtom } from '@/core/state';
import type { Contact, EndedCall } from '@/model';
import type { CallEndResult, VoiceCall } from '../run';
import { formatCallDuration } from '../session';

/**
 * The call at the last render before its end, because ending a call resets its state. The
 * transcript is complete, because no subtitles arrive after the end.
 */
type LastRenderedCall = Pick<VoiceCall, 'connectedAt' | 'session' | 'transcript'>;

/**
 * Waits until the call has ended, and then adds a record with a transcript to the chat. Only
 * rejects if `ending` rejects.
 */
export type AddCallRecordFunction = (
  call: LastRenderedCall,
  ending: Promise<CallEndResult>,
) => Promise<void>;

/**
 * Setting `callParamsAtom` adds the record to a queue, and does not overwrite earlier records.
 * `postMessagesAboutEndedCalls` then moves the records from the queue to the chats.
 */
const queueCallRecord = (record: EndedCall): void => atomStore.set(callParamsAtom, record);

export function useAddCallRecord(contact: Contact): AddCallRecordFunction {
  const { profile } = useProfile();
  // Keep the signal of the user who started the call. After the call, `getSessionSignal` may return
  // the signal of the next user.
  const [signOutSignal] = useState(getSessionSignal);
  return async (call, ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // After a sign-out, add no record, since it would appear in the next user's chats.
    if (signOutSignal.aborted) return;
    const transcriptText = formatTranscript(call, profile.name, contact.name);
    queueCallRecord({
      contactId: contact.id,
      callRecordAction: {
        type: 'call_record',
        callId: sessionId,
        aiConversationId: conversationId,
        status: call.connectedAt ? 'connected' : 'cancelled',
        durationSec: duration,
        durationText: formatCallDuration(duration),
        endedAt: getServerTime(),
      },
      transcriptText: transcriptText || undefined,
    });
  };
}

function formatTranscript(
  { session, transcript }: LastRenderedCall,
  userName: string,
  roleName: string,
): string {
  // The transcript may also contain the user under other ids, such as the id in Tascal, the sibling
  // app. Replace these ids with the user's id in the call's room.
  const roomUserId = session?.uid ?? '';
  const userIds = new Set([roomUserId, getUserId(), getTascalId()]);
  const entries = transcript.map((entry) =>
    userIds.has(entry.sender) ? { ...entry, sender: roomUserId } : entry,
  );
  return formatTranscriptText(entries, roomUserId, userName, roleName);
}
