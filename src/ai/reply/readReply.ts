import type { ReplyShape } from './aiFixJson';
import { checkActions } from './checkActions';
import { formatJson } from './formatJson';
import { parseAIResponse } from './parseAIResponse';
import type { ParsedAiResponse, ReplyAction } from './replyAction';

interface ReadReplyOptions {
  /** In this turn the role was also asked to think and reflect. */
  isAsyncTurn?: boolean;
  /** Has a model rewrite what cannot be read. Without it, such a reply stays unread. */
  repair?: (shape: ReplyShape) => Promise<string>;
}

function readObject(text: string): ParsedAiResponse {
  const parsed = parseAIResponse(text);
  return { ...parsed, messages: checkActions(parsed.messages) };
}

const onlyMessages = (actions: ReplyAction[]): ParsedAiResponse => ({
  messages: checkActions(actions),
  thoughts: [],
  reflection: [],
});

const readList = (text: string): ParsedAiResponse => onlyMessages(formatJson(text));

const HAS_FORM = /[{}]|```|^\s*(<|\[\s*["\]]|null\s*$)/;

/** Some models forget the form and just talk. Numbers, quotes and brackets are words then. */
const readPlain = (text: string): ParsedAiResponse =>
  HAS_FORM.test(text) ? readList(text) : onlyMessages([{ type: 'text', content: text.trim() }]);

const isUsable = ({ messages }: ParsedAiResponse): boolean => messages.length > 0;

/** The object inside a text, for models that cannot do without a sentence around it. */
const unwrap = (text: string): string => text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1);

/** What was rewritten is read in every way that there is, since it is not rewritten again. */
const readRepaired = (text: string): ParsedAiResponse | undefined =>
  [() => readObject(text), () => readObject(unwrap(text)), () => readList(text)]
    .map((read) => read())
    .find(isUsable);

/**
 * What a model answered with, or nothing when it says nothing that a role can do. An answer that
 * cannot be read is rewritten by a model, once.
 */
export async function readReply(
  reply: string,
  { isAsyncTurn = false, repair }: ReadReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const parsed = readObject(reply);
  if (isUsable(parsed)) return parsed;
  if (!isAsyncTurn) {
    const list = readPlain(reply);
    if (isUsable(list)) return list;
  }
  if (!repair) return undefined;
  if (!isAsyncTurn) return readRepaired(await repair('action-array'));

  const plain = () => [readPlain(reply)].find(isUsable);
  try {
    return readRepaired(await repair('async-object')) ?? plain();
  } catch (error) {
    // What the role said is good enough, although it has not thought.
    const words = plain();
    if (words) return words;
    throw error;
  }
}
