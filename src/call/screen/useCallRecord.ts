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
 * Adds a record of the call to the chat, with a transcript, as soon as the call has ended. Rejects
 * only if `ending` rejects.
 */
export type AddCallRecordFunction = (ending: Promise<CallEndResult>) => Promise<void>;

/**
 * Returns the function that adds a record of the call to the chat. This function uses the call's
 * state from the last render, since ending the call resets its session and times.
 */
export function useCallRecord(contact: Contact, call: TrtcCall): AddCallRecordFunction {
  const { profile } = useProfile();
  const [session] = useState(getSessionSignal);
  return async (ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // After a sign-out, add no record, since it would appear in the next user's chats.
    if (session.aborted) return;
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
      transcriptText: getTranscriptText(call, profile.name, contact.name) || undefined,
    });
  };
}

function getTranscriptText(call: TrtcCall, userName: string, roleName: string): string {
  // The texts of the user may be sent with the user's id in the room or with one of the user's
  // account ids. Replace all of them with the id in the room.
  const roomUserId = call.session?.uid ?? '';
  const userIds = new Set([roomUserId, getUserId(), getTascalId()]);
  const entries = call.transcript.map((entry) =>
    userIds.has(entry.sender) ? { ...entry, sender: roomUserId } : entry,
  );
  return formatTranscriptText(entries, roomUserId, userName, roleName);
}
