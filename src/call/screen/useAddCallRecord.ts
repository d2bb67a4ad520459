import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { atomStore, callParamsAtom } from '@/core/state';
import type { Contact } from '@/model';
import type { CallEndResult, VoiceCall } from '../run';
import { formatCallDuration } from '../session';

/**
 * The state of a call just before its end. Read these values before you end the call, because the
 * end resets the state.
 */
type CallSnapshotBeforeEnd = Pick<VoiceCall, 'connectedAt' | 'session' | 'transcript'>;

/**
 * Waits until the call has ended, and then adds a record with a transcript to the chat. Only
 * rejects if `ending` rejects.
 */
export type AddCallRecordFunction = (
  callSnapshot: CallSnapshotBeforeEnd,
  ending: Promise<CallEndResult>,
) => Promise<void>;

export function useAddCallRecord(contact: Contact): AddCallRecordFunction {
  const { profile } = useProfile();
  const [userSession] = useState(getSessionSignal);
  return async (callSnapshot, ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // After a sign-out, add no record, since it would appear in the next user's chats.
    if (userSession.aborted) return;
    const transcriptText = formatTranscript(callSnapshot, profile.name, contact.name);
    // Add the record to a queue, from which `postEndedCallsToChats` adds it to the role's chat as a
    // message.
    atomStore.set(callParamsAtom, {
      contactId: contact.id,
      callRecordAction: {
        type: 'call_record',
        callId: sessionId,
        aiConversationId: conversationId,
        status: callSnapshot.connectedAt ? 'connected' : 'cancelled',
        durationSec: duration,
        durationText: formatCallDuration(duration),
        endedAt: getServerTime(),
      },
      transcriptText: transcriptText || undefined,
    });
  };
}

function formatTranscript(
  { session, transcript }: CallSnapshotBeforeEnd,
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
