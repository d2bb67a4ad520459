import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { callParamsAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import type { CallEndResult, TrtcCall } from '../run';
import { formatCallDuration } from '../session';

/**
 * Adds a record of the call to the chat, with a transcript, as soon as `ending` resolves. Pass the
 * `call` as it was before the end, because ending a call resets its session and its times. Rejects
 * only if `ending` rejects.
 */
export type AddCallRecordFunction = (
  call: TrtcCall,
  ending: Promise<CallEndResult>,
) => Promise<void>;

/** Returns the function that adds a record of the call to the chat. */
export function useAddCallRecord(contact: Contact): AddCallRecordFunction {
  const { profile } = useProfile();
  const [userSession] = useState(getSessionSignal);
  return async (call, ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // After a sign-out, add no record, since it would appear in the next user's chats.
    if (userSession.aborted) return;
    const transcriptText = formatTranscript(call, profile.name, contact.name);
    // The chats listen to this atom, and create a message from each new record.
    store.set(callParamsAtom, {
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
  { session, transcript }: TrtcCall,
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
