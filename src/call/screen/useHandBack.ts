import { getServerTime } from '@/core/api/serverTime';
import { useState } from 'react';
import { formatTranscriptText } from '@/chat';
import { getSessionSignal } from '@/core/events';
import { getTascalId, getUserId, useProfile } from '@/core/profile';
import { callParamsAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import type { CallEndResult, TrtcCall } from '../run';
import { formatCallDuration } from '../session';

/** The user speaks under the id of the session, and may be known by those of the accounts. */
function toTranscript({ session, transcript }: TrtcCall, userName: string, roleName: string) {
  const userId = session?.uid ?? '';
  const ownIds = new Set([userId, getUserId(), getTascalId()]);
  const said = transcript.map((entry) =>
    ownIds.has(entry.sender) ? { ...entry, sender: userId } : entry,
  );
  return formatTranscriptText(said, userId, userName, roleName);
}

export type HandBack = (ending: Promise<CallEndResult>) => Promise<void>;

/** Gives the chat the record of a call that ends, and what was said in it. */
export function useHandBack(contact: Contact, call: TrtcCall): HandBack {
  const { profile } = useProfile();
  const [session] = useState(getSessionSignal);
  return async (ending) => {
    const { duration, sessionId, conversationId } = await ending;
    // Whoever signs in next has nothing to do with this call.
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
      transcriptText: toTranscript(call, profile.name, contact.name) || undefined,
    });
  };
}
