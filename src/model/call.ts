import type { EndedCallMessageContent } from './content';

/** A finished call with a role. The chat stores it as a message. */
export interface EndedCall {
  contactId: string;
  callRecordAction: EndedCallMessageContent;
  /**
   * The transcript of the call. Each line contains what one speaker said in one turn.
   * Missing if the call was not answered.
   */
  transcriptText?: string;
}
