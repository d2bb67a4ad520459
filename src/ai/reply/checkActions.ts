import { aiActionSchema, MESSAGE_ACTION_TYPES } from '@/model';
import { parseAIResponse } from './parseAIResponse';
import { readEchoes } from './readEchoes';
import type { ReplyAction } from './replyAction';
import { toSpeech } from './toSpeech';
import { withoutMarkup } from './withoutMarkup';

/*
 * Models mix up numbers, texts and truth values, leave fields out and invent kinds of action.
 * Whatever a role does in its chat passes here first, one action after the other.
 */

const toText = (value: unknown) => (typeof value === 'number' ? String(value) : value);

const toWords = (value: unknown) => {
  const text = toText(value);
  return typeof text === 'string' ? withoutMarkup(text) : text;
};

const toSpokenWords = (value: unknown) => {
  const words = toWords(value);
  return typeof words === 'string' ? toSpeech(words) : words;
};

/** The only number in a text, which may have its currency beside it and its thousands set apart. */
const ONLY_NUMBER = /^(?:[^\d.-]|[a-z]\.)*(-?(?:[1-9]\d{0,2}(?:,\d{3})+|\d+)(?:\.\d+)?)\D*$/i;

function toNumber(value: unknown) {
  // Chinese and Japanese texts may have wide digits and commas.
  const number = typeof value === 'string' && ONLY_NUMBER.exec(value.normalize('NFKC'))?.[1];
  return number ? Number(number.replaceAll(',', '')) : value;
}

/** "Rp 1.500.000,50", as it is written in Indonesia and much of Europe. No money has three decimals. */
const DOTTED_THOUSANDS = /^\D*[1-9]\d{0,2}(?:\.\d{3})+(?:,\d+)?\D*$/;

const toAmount = (value: unknown) =>
  typeof value === 'string' && DOTTED_THOUSANDS.test(value)
    ? toNumber(value.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.')))
    : toNumber(value);

const toFlag = (value: unknown) =>
  typeof value === 'string' ? value.trim().toLowerCase() === 'true' : Boolean(value);

/** What the fields of each kind are meant to be. */
const FIELDS: Readonly<Record<string, Record<string, (value: unknown) => unknown>>> = {
  text: { content: toWords },
  voice_message: { content: toSpokenWords, duration: toNumber },
  sticker: { id: toText, name: toText },
  change_status: { status_content: toText, leave: toFlag },
  transfer: { amount: toAmount, note: toText },
  tap: { suffix: toText },
  pat_user: { suffix: toText },
  ban: { offense_level: toNumber },
  recalled_message: {},
};

const isKnown = (type: string): boolean => MESSAGE_ACTION_TYPES.has(type) || type === 'pat_user';

/** An empty field is as good as none. */
const isFilled = ([, value]: [string, unknown]): boolean => value !== null && value !== undefined;

/** The words of a message, which some models write under a name like "text" or "text_content". */
const findWords = ({ content, ...others }: ReplyAction): unknown =>
  [['content', content] as [string, unknown], ...Object.entries(others)]
    .filter(isFilled)
    .find(([name, value]) => /content|^text$|^message$/.test(name) && value !== '')?.[1];

function convertFields(action: ReplyAction): ReplyAction {
  const converted = Object.entries(FIELDS[action.type] ?? {}).map(([name, convert]) => {
    const value = name === 'content' ? findWords(action) : action[name];
    return [name, convert(value)] as [string, unknown];
  });
  const fields = [...Object.entries(action), ...converted].filter(isFilled);
  return Object.fromEntries(fields) as ReplyAction;
}

const isSilent = ({ type, content }: ReplyAction): boolean =>
  (type === 'text' || type === 'voice_message') &&
  (typeof content !== 'string' || content.trim() === '');

function check(written: ReplyAction): ReplyAction | undefined {
  // Nearly all that roles do is talk, and a long reply is not to be felt.
  const words = written.type === 'text' && toWords(written.content);
  if (words && typeof words === 'string') return { type: 'text', content: words };
  if (!isKnown(written.type)) return undefined;
  const action = convertFields(written);
  const { type, id = '', name = '', offense_level } = action;
  if (isSilent(action)) return undefined;
  if (type === 'ban') return { type, offense_level };
  if (type !== 'sticker') return aiActionSchema.safeParse(action).data;
  // The catalogue finds a sticker by either.
  return id || name ? aiActionSchema.safeParse({ ...action, id, name }).data : undefined;
}

const LIST_OF_OBJECTS = /^\s*(```(json)?\s*)?\[\s*\{/;

/** Some models write their whole list once more, as the words of a text. */
function unpack(action: ReplyAction): ReplyAction | readonly ReplyAction[] {
  const { type, content } = action;
  if (type !== 'text' || typeof content !== 'string' || !LIST_OF_OBJECTS.test(content)) {
    return action;
  }
  const { messages } = parseAIResponse(content);
  return messages.length > 0 ? messages : action;
}

/** What a role can do of what a model wrote, in the form that the rest of the app relies on. */
export function checkActions(actions: readonly ReplyAction[]): ReplyAction[] {
  const written = actions.flatMap(unpack);
  const checked = written.flatMap(readEchoes).flatMap((action) => check(action) ?? []);
  // A line of the prompt is better than a reply that was paid for and says nothing.
  return checked.length > 0 ? checked : written.flatMap((action) => check(action) ?? []);
}
