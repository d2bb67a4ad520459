import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ReplyAction, type ParsedAiResponse } from './replyAction';
import { sanitizeAiJson } from './jsonText';

const FENCE = '```';

function stripMarkdownCodeBlock(text: string): string {
  const bare = text.trim();
  const start = /^```(?:json)?/.exec(bare)?.[0].length ?? 0;
  return bare.slice(start, bare.endsWith(FENCE) ? -FENCE.length : undefined).trim();
}

const toActions = (value: unknown): ReplyAction[] =>
  Array.isArray(value) ? value.filter(isReplyAction) : [];

const toMessages = (value: unknown): ReplyAction[] =>
  toActions(value).flatMap((action) => preprocessRoleRecalledMessageFromAi(action) ?? []);

const onlyMessages = (actions: unknown[]): ParsedAiResponse => ({
  messages: toMessages(actions),
  thoughts: [],
  reflection: [],
});

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Some models write one action object on each line, without a list around them. */
function parseMultilineJSON(text: string): ParsedAiResponse | null {
  if (!text.startsWith('{')) return null;
  const rows = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  if (rows.length < 2 || !rows.every((row) => row.startsWith('{'))) return null;
  const actions = rows.map(parseJson);
  return actions.every(isReplyAction) ? onlyMessages(actions) : null;
}

function interpretParsedResponse(value: unknown): ParsedAiResponse | null {
  if (Array.isArray(value)) return onlyMessages(value);
  if (typeof value !== 'object' || value === null) return null;
  if ('messages' in value) {
    const { messages, thoughts, reflection } = value as Partial<Record<string, unknown>>;
    return {
      messages: toMessages(messages),
      thoughts: toActions(thoughts),
      reflection: toActions(reflection),
    };
  }
  return isReplyAction(value) ? onlyMessages([value]) : null;
}

const tryParseAIResponse = (text: string): ParsedAiResponse | null =>
  parseMultilineJSON(text) ?? interpretParsedResponse(parseJson(text));

/** Reads a reply of the 1:1 chat; what cannot be read gives three empty lists. */
export function parseAIResponse(text: string): ParsedAiResponse {
  const bare = stripMarkdownCodeBlock(text);
  return (
    tryParseAIResponse(bare) ??
    tryParseAIResponse(sanitizeAiJson(bare)) ?? { messages: [], thoughts: [], reflection: [] }
  );
}
