import { describeMessageForCall, type DescribableMessage } from './describeMessageForCall';

interface RoleAndUserNames {
  /** The role's name. */
  selfName?: string;
  /** The user's name. */
  peerName?: string;
  /**
   * The user's id. The prompt is written from the role's point of view, so the user is the "peer".
   */
  peerId?: string;
}

/** Formats the chat history for the greeting's prompt, with one line for each message. */
export function formatRecentMessagesForOpening(
  messages: readonly DescribableMessage[],
  { selfName = '你', peerName = '對方', peerId }: RoleAndUserNames,
): string {
  const formatLine = (message: DescribableMessage) => {
    const speaker = message.role === 'assistant' ? selfName : peerName;
    const { text, predicate } = describeMessageForCall(message, peerId);
    if (text) return `${speaker}: ${text}`;
    return predicate ? speaker + predicate : '';
  };
  return messages.map(formatLine).filter(Boolean).join('\n');
}
