import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { callParamsAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import type { CallEndResult, VoiceCall } from '../run';
import { formatCallDuration } from '../session';

/**
 * The state of a call before its end. Read it in the same render in which the call is ended, because
 * the end resets the session and the times.
 */
type CallBeforeEnd = Pick<VoiceCall, 'connectedAt' | 'session' | 'transcript'>;

/**
 * Adds a record of the call to the chat, with a transcript, as soon as `ending` resolves. Rejects
 * only if `ending` rejects, which `hangup` and `pauseSession` never do.
 */
export type AddCallRecordFunction = (
  callBeforeEnd: CallBeforeEnd,
  ending: Promise<CallEndResult>,
) => Promise<void>;

/** Returns the function that adds a record of the call to the chat. */
export function useAddCallRecord(contact: Contact): AddCallRecordFunction {
  const { profile } = useProfile();
  const [userSession] = useState(getSessionSignal);
  return async (callBeforeEnd, ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // After a sign-out, add no record, since it would appear in the next user's chats.
    if (userSession.aborted) return;
    const transcriptText = formatTranscript(callBeforeEnd, profile.name, contact.name);
    // Setting this atom adds the record to a queue. The role's chat creates a message from it.
    store.set(callParamsAtom, {
      contactId: contact.id,
      callRecordAction: {
        type: 'call_record',
        callId: sessionId,
        aiConversationId: conversationId,
        status: callBeforeEnd.connectedAt ? 'connected' : 'cancelled',
        durationSec: duration,
        durationText: formatCallDuration(duration),
        endedAt: getServerTime(),
      },
      transcriptText: transcriptText || undefined,
    });
  };
}

function formatTranscript(
  { session, transcript }: CallBeforeEnd,
  userName: string,
  roleName: string,
): string {
  // The sender of the user's texts is either the user's id in the room or one of the user's account
  // ids. Use the id in the room for all texts.
  const roomUserId = session?.uid ?? '';
  const userIds = new Set([roomUserId, getUserId(), getTascalId()]);
  const entries = transcript.map((entry) =>
    userIds.has(entry.sender) ? { ...entry, sender: roomUserId } : entry,
  );
  return formatTranscriptText(entries, roomUserId, userName, roleName);
}
