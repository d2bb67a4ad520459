import type { ReplyShape } from './aiFixJson';
import { checkActions } from './checkActions';
import { gatherReply } from './gatherReply';
import { robustParseToArray } from './robustParseToArray';
import { parseAIResponse } from './parseAIResponse';
import type { ParsedAiResponse } from './replyAction';
import { withoutMarkup } from './withoutMarkup';

interface ReadReplyOptions {
  /** In this turn the role was also asked to think and reflect. */
  isAsyncTurn?: boolean;
  /** Has a model rewrite what cannot be read. Without it, such a reply stays unread. */
  repair?: (shape: ReplyShape) => Promise<string>;
}

const READERS = [
  parseAIResponse,
  gatherReply,
  // What was cut off is left out, unless there is nothing else.
  (reply: string) => gatherReply(`${reply}"`),
];

function read(reply: string): ParsedAiResponse | undefined {
  for (const readWith of READERS) {
    const parsed = readWith(reply);
    const messages = checkActions(parsed.messages);
    if (messages.length > 0) return { ...parsed, messages };
  }
  return undefined;
}

const hasForm = (reply: string): boolean => robustParseToArray(reply).length > 0;

/**
 * What a model answered with, or nothing when it says nothing that a role can do. An answer that
 * cannot be read is rewritten by a model, once.
 */
export async function readReply(
  reply: string,
  { isAsyncTurn = false, repair }: ReadReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const parsed = read(reply);
  if (parsed || !repair || !hasForm(reply)) return parsed;
  const repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array');
  // Plain words are not the role's: they say why the model has mended nothing.
  return hasForm(repaired) ? read(repaired) : undefined;
}

/** A piece of a story, for which plain words were asked. */
export const readStory = (reply: string): string =>
  gatherReply(reply)
    .messages.map(({ content }) => (typeof content === 'string' ? content.trim() : ''))
    .filter(Boolean)
    .map(withoutMarkup)
    .join('\n\n');
