import type { z } from 'zod';
import { messageActionSchema } from '@/model';
import { gatherActions } from './gatherActions';
import { HABITS } from './habits';
import { parseJson } from './parseJson';
import { readEchoes } from './readEchoes';
import type { ReplyAction } from './replyAction';
import { toSpeech } from './toSpeech';
import { withoutMarkup } from './withoutMarkup';
import { withoutSpeaker } from './withoutSpeaker';

/*
 * Models mix up numbers, texts and truth values, leave fields out and invent kinds of action.
 * Whatever a role does in its chat passes here first, one action after the other.
 */

const toText = (value: unknown) => (typeof value === 'number' ? String(value) : value);

function toNumber(value: unknown) {
  // Chinese and Japanese texts may have wide digits and commas.
  const text = typeof value === 'string' && value.normalize('NFKC');
  const number = text && HABITS.amount.pattern.exec(text)?.[1];
  return number ? Number(number.replaceAll(',', '')) : value;
}

const toAmount = (value: unknown) =>
  typeof value === 'string' && HABITS.dottedAmount.pattern.test(value)
    ? toNumber(value.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.')))
    : toNumber(value);

const toFlag = (value: unknown) =>
  typeof value === 'string' ? value.trim().toLowerCase() === 'true' : Boolean(value);

/** What a value may be meant as. The first that its field takes holds. */
const MEANINGS = [(value: unknown) => value, toText, toNumber, toFlag];

const cleanWords = (text: string, speaker: string): string =>
  withoutSpeaker(withoutMarkup(text), speaker);

/** The words of a message, which some models write under a name like "text" or "text_content". */
function findWords({ type, content, ...others }: ReplyAction, speaker: string): unknown {
  const [, written] =
    Object.entries({ content, ...others }).find(
      ([name, value]) => /content|^text$|^message$/.test(name) && (value ?? '') !== '',
    ) ?? [];
  const text = toText(written);
  if (typeof text !== 'string') return text;
  const words = cleanWords(text, speaker);
  return type === 'voice_message' ? toSpeech(words) : words;
}

const { options } = messageActionSchema;
const FORMS = new Map<string, (typeof options)[number]>(
  options.map((form) => [form.shape.type.value, form]),
);

/** The action in the form of its kind. A field that cannot be used is as good as none. */
function toForm(action: ReplyAction, speaker = ''): ReplyAction | undefined {
  const form = FORMS.get(action.type);
  if (!form) return undefined;
  const fields = Object.entries<z.ZodType>(form.shape).flatMap(([name, field]) => {
    const value = name === 'content' ? findWords(action, speaker) : action[name];
    const fitting = MEANINGS.map((mean) => field.safeParse(mean(value)));
    const fit = fitting.find(({ success }) => success)?.data;
    return fit === undefined ? [] : [[name, fit] as const];
  });
  return form.safeParse(Object.fromEntries(fields)).data;
}

function check(written: ReplyAction, speaker: string): ReplyAction | undefined {
  const { type, content, id, name, amount } = written;
  // A short cut for plain talk, so that long replies are read fast.
  const words = type === 'text' && typeof content === 'string' && cleanWords(content, speaker);
  if (words) return { type, content: words };
  switch (type) {
    case 'ban':
      return { type, offense_level: toNumber(written.offense_level) };
    case 'sticker':
      // The catalogue finds it by either.
      return id || name ? toForm({ ...written, id: id ?? '', name: name ?? '' }) : undefined;
    case 'transfer':
      return toForm({ ...written, amount: toAmount(amount) });
    case 'text':
    case 'voice_message': {
      const action = toForm(written, speaker);
      return action?.content ? action : undefined;
    }
    default:
      return toForm(written);
  }
}

/** Some models write their whole list once more, as the words of a text. */
function unpack(action: ReplyAction): ReplyAction | readonly ReplyAction[] {
  const { type, content } = action;
  if (type !== 'text' || typeof content !== 'string' || !HABITS.jsonInWords.pattern.test(content)) {
    return action;
  }
  // Whoever only speaks of such a list says more than that.
  const { messages } = gatherActions(parseJson(content));
  return messages.some((one) => FORMS.has(one.type)) ? messages : action;
}

/** Does what `flatMap` does, which takes several times as long for a long reply. */
function replaceEach(
  actions: readonly ReplyAction[],
  replace: (action: ReplyAction) => ReplyAction | readonly ReplyAction[],
): ReplyAction[] {
  const all: ReplyAction[] = [];
  actions.forEach((action) => {
    const meant = replace(action);
    if ('type' in meant) all.push(meant);
    else all.push(...meant);
  });
  return all;
}

/** All that does not belong to words has one of these in it. */
const SIGNS = /[#&<[\\{:：]|\([你对]/;

/** What a role can do of what a model wrote, in the form that the rest of the app relies on. */
export function checkActions(actions: readonly ReplyAction[], speaker: string): ReplyAction[] {
  const checkEach = (each: readonly ReplyAction[]) =>
    each.map((action) => check(action, speaker)).filter((action) => action !== undefined);
  const checked = replaceEach(actions, (action) => {
    const { type, content } = action;
    // The same short cut, before anything is unpacked.
    const isPlain = type === 'text' && typeof content === 'string' && !SIGNS.test(content);
    const words = isPlain && content.trim();
    return words
      ? { type, content: words }
      : checkEach(replaceEach(replaceEach([action], unpack), readEchoes));
  });
  // A line of the prompt is better than a reply that was paid for and says nothing.
  return checked.length > 0 ? checked : checkEach(replaceEach(actions, unpack));
}
