import { tellMessage, type ToldMessage } from './tellMessage';

/** A message in a few words, for the chat that a call begins with; empty for kinds that say nothing. */
export function formatMessageContent(
  message: ToldMessage,
  { peerId }: { peerId?: string },
): string {
  const { words, note } = tellMessage(message, peerId);
  return words ?? note ?? '';
}
