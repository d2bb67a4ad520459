import { isValidJson } from '@/core/app';
import { parseMessageContent, type LocalMessage, type QuotedMessage } from '@/model';

/**
 * Returns the stored content of a text message. This is usually the plain text. Texts with a quote
 * are stored as JSON, and so are texts that look like JSON themselves, since they would otherwise
 * be parsed as another message type.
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
