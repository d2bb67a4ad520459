import { tellMessage, type ToldMessage } from './tellMessage';

interface Speakers {
  selfName?: string;
  peerName?: string;
  peerId?: string;
}

/** The chat told line by line, the role as "self" and the user as "peer". */
export function formatRecentMessagesForOpening(
  messages: readonly ToldMessage[],
  { selfName = '你', peerName = '對方', peerId }: Speakers,
): string {
  const tell = (message: ToldMessage) => {
    const speaker = message.role === 'assistant' ? selfName : peerName;
    const { words, deed } = tellMessage(message, peerId);
    if (words) return `${speaker}: ${words}`;
    return deed && speaker + deed;
  };
  return messages.map(tell).filter(Boolean).join('\n');
}
