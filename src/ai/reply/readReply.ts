import { tryParse } from '@/core/app';
import type { ReplyShape } from './aiFixJson';
import { checkActions } from './checkActions';
import { gatherReply, parseForm } from './gatherReply';
import { getAnswer } from './getAnswer';
import { hasUnknownField } from './hasUnknownField';
import { parseAIResponse } from './parseAIResponse';
import type { ParsedAiResponse } from './replyAction';
import { withoutMarkup } from './withoutMarkup';
import { withoutSpeaker } from './withoutSpeaker';

interface ReadReplyOptions {
  /** The role's name, which some models write before its words, as in a script. */
  name?: string;
  /** In this turn the role was also asked to think and reflect. */
  isAsyncTurn?: boolean;
  /** Has a model rewrite what cannot be read. Without it, such a reply stays unread. */
  repair?: (shape: ReplyShape) => Promise<string>;
}

/** JSON takes 50.000, which is how Indonesians write fifty thousand, for 50. */
const keepThousands = (reply: string): string =>
  reply.replace(/("amount"\s*:\s*)([1-9]\d{0,2}(?:\.\d{3})+)(?=\s*[,}])/g, '$1"$2"');

function check(parsed: ParsedAiResponse): ParsedAiResponse | undefined {
  const messages = checkActions(parsed.messages);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

function readAsAsked(reply: string) {
  const parsed = parseAIResponse(reply);
  const holdsMoney = parsed.messages.some(({ type }) => type === 'transfer');
  return check(holdsMoney ? parseAIResponse(keepThousands(reply)) : parsed);
}

function readLoosely(written: string) {
  const reply = keepThousands(written);
  // What was cut off is left out, unless there is nothing else.
  return check(gatherReply(reply)) ?? check(gatherReply(`${reply}"`));
}

const read = (reply: string) => readAsAsked(reply) ?? readLoosely(reply);

async function readOrRepair(
  reply: string,
  { isAsyncTurn = false, repair }: ReadReplyOptions,
): Promise<ParsedAiResponse | undefined> {
  const asked = readAsAsked(reply);
  if (asked || !repair) return asked ?? readLoosely(reply);
  const guess = readLoosely(reply);
  const values = parseForm(getAnswer(reply));
  if (values.length === 0 || (guess && !values.some(hasUnknownField))) return guess;
  const repaired = await repair(isAsyncTurn ? 'async-object' : 'action-array').catch((error) => {
    if (!guess) throw error;
    return '';
  });
  // Plain words are not the role's: they say why the model has mended nothing.
  return (parseForm(getAnswer(repaired)).length > 0 && read(repaired)) || guess;
}

/**
 * What a model answered with, or nothing when it says nothing that a role can do. An answer that
 * cannot be read, or only by guessing, is rewritten by a model, once.
 */
export async function readReply(
  reply: string,
  options: ReadReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const { name = '' } = options;
  const parsed = await readOrRepair(reply, options);
  if (!parsed) return undefined;
  const messages = parsed.messages.map((action) => {
    const { content } = action;
    const words = typeof content === 'string' ? withoutSpeaker(content, name) : content;
    return words === content ? action : { ...action, content: words };
  });
  return { ...parsed, messages };
}

/** No story begins like this or holds an action that speaks, also when the JSON is broken. */
const HAS_ACTION = new RegExp(
  [
    String.raw`^\[?\s*\{\s*["“]?(?:type|messages)\b`,
    String.raw`[{,]\s*["“'‘]?type["”'’]?\s*[:：]\s*["“'‘](?:text|voice_message)\b`,
  ].join('|'),
);

/** A piece of a story, for which plain words were asked. It may hold anything that a role reads. */
export function readStory(reply: string): string {
  const text = getAnswer(reply);
  const isJson = HAS_ACTION.test(text) || typeof tryParse(text) === 'object';
  const parsed = isJson ? read(text) : undefined;
  const parts = parsed?.messages.flatMap(({ content }) =>
    typeof content === 'string' ? content : [],
  );
  return parts?.join('\n\n') || withoutMarkup(text);
}
