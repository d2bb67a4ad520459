import { robustParseToArray } from './robustParseToArray';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ParsedAiResponse, type ReplyAction } from './replyAction';

/** What models call the words of a role, beside the name that they were given. */
const MESSAGES = ['messages', 'actions', 'content', 'text', 'message', 'reply', 'response'];

/** What does not belong to the speech. */
const MARKS = [
  // What a model thought before, and perhaps did not come to the end of.
  /^[^]*<\/(?:think|thinking|thought|reasoning|analysis)>/i,
  /^\s*<(?:think|thinking|thought|reasoning|analysis)>[^]*/i,
  // By these models tell their turns apart.
  /^\s*(?:<\|\w+\|>(?:assistant\b)?\s*)+/,
  /(?:<\|\w+\|>|<\/s>\s*$)[^]*/,
  /```(?:json\b|\w*\n)?/gi,
];
const SAYS_NOTHING = /^[\s[\]{}"]*$|^\s*(?:null\W*$|<html|<!doctype)/i;

function gatherMessages(value: unknown): ReplyAction[] {
  if (typeof value === 'string') return [{ type: 'text', content: value }];
  if (Array.isArray(value)) return value.flatMap(gatherMessages);
  if (isReplyAction(value)) return [value];
  return Object.entries(value ?? {}).flatMap(([name, held]) =>
    MESSAGES.includes(name) ? gatherMessages(held) : [],
  );
}

const gatherActions = (values: unknown[], name: 'thoughts' | 'reflection'): ReplyAction[] =>
  values.flatMap((value) => {
    const actions = (value as Partial<Record<string, unknown>> | undefined)?.[name];
    return Array.isArray(actions) ? actions.filter(isReplyAction) : [];
  });

/** Most replies are as they were asked for, and a long one is not to be felt. */
function parseWhole(reply: string): unknown[] {
  try {
    return /^\s*[[{]/.test(reply) ? [JSON.parse(reply)].flat() : [];
  } catch {
    return [];
  }
}

function parseLoosely(reply: string): unknown[] {
  const text = MARKS.reduce((rest, mark) => rest.replace(mark, ''), reply).trim();
  const values = robustParseToArray(text).flat();
  return values.length > 0 || SAYS_NOTHING.test(text) ? values : [text];
}

/** What a person would take from a reply, in whatever form the model chose. */
export function gatherReply(reply: string): ParsedAiResponse {
  const whole = parseWhole(reply);
  const values = whole.length > 0 ? whole : parseLoosely(reply);
  return {
    messages: gatherMessages(values).flatMap(
      (action) => preprocessRoleRecalledMessageFromAi(action) ?? [],
    ),
    thoughts: gatherActions(values, 'thoughts'),
    reflection: gatherActions(values, 'reflection'),
  };
}
