import { describeMessageForCall, type DescribableMessage } from './describeMessageForCall';

/**
 * Formats a message for the chat history that the AI agent receives. Returns '' for kinds of
 * messages that the history leaves out.
 */
export function formatMessageContent(
  message: DescribableMessage,
  { peerId }: { peerId?: string },
): string {
  const { text, label } = describeMessageForCall(message, peerId);
  return text ?? label ?? '';
}
