import { sensorTrack } from '@/core/analytics';
import type { CallRecordAction, Contact } from '@/model';
import { startCall } from '../../composer/actions/startCall';

/** Calls a role again, from the record of an earlier call. */
export async function callBack(contact: Contact, { callId }: CallRecordAction): Promise<void> {
  if (!(await startCall(contact.id, contact))) return;
  sensorTrack.click('voice_recall_click', {
    page_info: { id: contact.id, title: contact.name, type: 'ROLE' },
    content_info: { id: callId, type: 'voice_call', content: 'voice_recall' },
  });
}
