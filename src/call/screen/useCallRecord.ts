import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { callParamsAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import type { CallEndResult, TrtcCall } from '../run';
import { formatCallDuration } from '../session';

/** Adds the record of a call to the chat, with its transcript, once the call has ended. */
export type AddCallRecord = (ending: Promise<CallEndResult>) => Promise<void>;

export function useCallRecord(contact: Contact, call: TrtcCall): AddCallRecord {
  const { profile } = useProfile();
  const [session] = useState(getSessionSignal);
  return async (ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // The next user must not get the record.
    if (session.aborted) return;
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
  // The sender of the user's texts is the id in the room, or one of the user's account ids.
  const roomUserId = call.session?.uid ?? '';
  const userIds = new Set([roomUserId, getUserId(), getTascalId()]);
  const entries = call.transcript.map((entry) =>
    userIds.has(entry.sender) ? { ...entry, sender: roomUserId } : entry,
  );
  return formatTranscriptText(entries, roomUserId, userName, roleName);
}
