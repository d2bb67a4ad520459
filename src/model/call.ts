import type { CallRecordAction } from './content';

/** A call that has ended, for the chat with the role. */
export interface CallParams {
  contactId: string;
  callRecordAction: CallRecordAction;
  /** The transcript, with one line for each utterance. Missing if the call was not answered. */
  transcriptText?: string;
}
