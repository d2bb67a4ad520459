import { UNNAMED_ROLE, UNNAMED_USER } from './voiceChatSummaryPrompt';

/** What one side said in a call. */
export interface TranscriptItem {
  /** The id of the participant. */
  sender: string;
  text: string;
}

/** A call as text, a line for each thing that was said. */
export const formatTranscriptText = (
  items: readonly TranscriptItem[],
  userId: string,
  userName?: string,
  roleName?: string,
): string =>
  items
    .filter(({ text }) => text.trim())
    .map(({ sender, text }) => {
      const speaker = sender === userId ? userName || UNNAMED_USER : roleName || UNNAMED_ROLE;
      return `${speaker}: ${text}`;
    })
    .join('\n');
