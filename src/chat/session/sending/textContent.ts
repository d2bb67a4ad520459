import { isValidJson } from '@/core/app';
import { parseMessageContent, type LocalMessage, type QuotedMessage } from '@/model';

/**
 * Wraps a text that is valid JSON in an object, because the text could otherwise be parsed as
 * another message type.
 */
export const buildTextMessageContent = (text: string, quotedMessage?: QuotedMessage): string =>
  quotedMessage || isValidJson(text)
    ? JSON.stringify({ type: 'text', content: text, quotedMessage })
    : text;

/** Returns the text that the user has written, without the quote and other stored fields. */
export function getTextWithoutQuote({ content }: LocalMessage): string {
  const action = parseMessageContent(content);
  return (action.type === 'text' && action.content) || content;
}
