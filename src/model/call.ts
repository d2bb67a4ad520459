import type { CallRecordAction } from './content';

/** A call that has ended, on its way to the chat with the role. */
export interface CallParams {
  contactId: string;
  callRecordAction: CallRecordAction;
  /** What was said, a line for each thing. Only of calls that were answered. */
  transcriptText?: string;
}
