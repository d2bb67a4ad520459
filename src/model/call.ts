import type { CallRecordAction } from './content';

/** A call that has ended. Its role's chat turns it into a message. */
export interface CallParams {
  contactId: string;
  callRecordAction: CallRecordAction;
  /**
   * The transcript, with one line for each time somebody spoke. Missing if the call was not
   * answered.
   */
  transcriptText?: string;
}
