import type { CallRecordAction } from './content';

/** A finished call. The chat with the role stores it as a message. */
export interface CallParams {
  contactId: string;
  callRecordAction: CallRecordAction;
  /**
   * The transcript of the call. Each line contains what the user or the role said in one turn.
   * Missing if the call was not answered.
   */
  transcriptText?: string;
}
