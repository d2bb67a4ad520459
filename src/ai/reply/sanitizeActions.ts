import type { z } from 'zod';
import { messageActionSchema } from '@/model';
import { extractActionsFromJson } from './extractActionsFromJson';
import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import { parseJsonValues } from './parseJsonValues';
import { replaceLinesCopiedFromHistory } from './replaceLinesCopiedFromHistory';
import type { RoleAction } from './replyAction';
import { toSpokenText } from './toSpokenText';
import { removeMarkup } from './removeMarkup';
import { removeSpeakerName } from './removeSpeakerName';

/*
 * Models mix up numbers, strings and booleans, leave out fields and invent types of actions. This
 * module corrects and validates each action of a role before the app uses it.
 */

/**
 * Matches texts that may contain markup, JSON or lines that were copied from the prompt. All other
 * texts need no clean-up.
 */
const POSSIBLE_MARKUP_PATTERN = /[#&<[\\{:：]|\([你对]/;

/**
 * Corrects the actions in a model's reply, and leaves out invalid actions. Models often begin a
 * line with the role's name, as in "Noa: Hi". This function removes the name (`speaker`).
 */
export function sanitizeActions(actions: readonly RoleAction[], speaker: string): RoleAction[] {
  const checked = flatMapActions(actions, (action) => {
    const { type, content } = action;
    // Most actions are plain text, which needs no further steps. Skip these steps to keep long
    // replies fast.
    const isPlainText =
      type === 'text' && typeof content === 'string' && !POSSIBLE_MARKUP_PATTERN.test(content);
    const text = isPlainText ? content.trim() : '';
    if (text) return { type, content: text };
    return sanitizeEachAction(
      flatMapActions(flatMapActions([action], unpackNestedActions), replaceLinesCopiedFromHistory),
      speaker,
    );
  });
  if (checked.length > 0) return checked;
  // If nothing is left, the model has probably only repeated lines from the prompt. Return these
  // lines, because the user has paid for the reply.
  return sanitizeEachAction(flatMapActions(actions, unpackNestedActions), speaker);
}

const sanitizeEachAction = (actions: readonly RoleAction[], speaker: string): RoleAction[] =>
  actions.map((action) => sanitizeAction(action, speaker)).filter((action) => action !== undefined);

/** Does the same as `flatMap`, but several times faster for long replies. */
function flatMapActions(
  actions: readonly RoleAction[],
  expand: (action: RoleAction) => RoleAction | readonly RoleAction[],
): RoleAction[] {
  const expanded: RoleAction[] = [];
  actions.forEach((action) => {
    const result = expand(action);
    if ('type' in result) expanded.push(result);
    else expanded.push(...result);
  });
  return expanded;
}

/**
 * Unpacks a text message whose content is a whole list of actions in JSON, as some models write it.
 */
function unpackNestedActions(action: RoleAction): RoleAction | readonly RoleAction[] {
  const { type, content } = action;
  if (
    type !== 'text' ||
    typeof content !== 'string' ||
    !REPAIRABLE_REPLY_FORMAT_ERRORS.nestedJson.pattern.test(content)
  ) {
    return action;
  }
  // If the JSON contains no known action, the role wants to send the JSON itself as text, so keep
  // the message unchanged.
  const { messages } = extractActionsFromJson(parseJsonValues(content));
  return messages.some((message) => ACTION_SCHEMAS.has(message.type)) ? messages : action;
}

/**
 * Corrects the fields of an action, such as an amount that is a string instead of a number. Returns
 * undefined if the action cannot be corrected.
 */
function sanitizeAction(written: RoleAction, speaker: string): RoleAction | undefined {
  const { type, content, id, name, amount } = written;
  switch (type) {
    case 'ban':
      return { type, offense_level: textToNumber(written.offense_level) };
    case 'sticker':
      // The model may omit either the id or the name, because the app can find the sticker by
      // either.
      return id || name
        ? fitActionToSchema({ ...written, id: id ?? '', name: name ?? '' })
        : undefined;
    case 'transfer':
      return fitActionToSchema({ ...written, amount: textToAmount(amount) });
    case 'text':
    case 'voice_message': {
      // The schema check is slow. Skip it for text messages that still contain text after the
      // clean-up, because they are always valid.
      const text =
        type === 'text' && typeof content === 'string' && removeMarkupAndSpeaker(content, speaker);
      if (text) return { type, content: text };
      const action = fitActionToSchema(written, speaker);
      return action?.content ? action : undefined;
    }
    default:
      return fitActionToSchema(written);
  }
}

const { options } = messageActionSchema;
const ACTION_SCHEMAS = new Map<string, (typeof options)[number]>(
  options.map((schema) => [schema.shape.type.value, schema]),
);

/**
 * Converts the fields of an action to the types that its schema requires. Removes unknown fields
 * and fields that cannot be converted. Returns undefined if a required field is missing.
 */
function fitActionToSchema(action: RoleAction, speaker = ''): RoleAction | undefined {
  const schema = ACTION_SCHEMAS.get(action.type);
  if (!schema) return undefined;
  const fields = Object.entries<z.ZodType>(schema.shape).flatMap(([name, fieldSchema]) => {
    const value = name === 'content' ? cleanMessageContent(action, speaker) : action[name];
    const results = FIELD_CONVERSIONS.map((convert) => fieldSchema.safeParse(convert(value)));
    const valid = results.find(({ success }) => success)?.data;
    return valid === undefined ? [] : [[name, valid] as const];
  });
  return schema.safeParse(Object.fromEntries(fields)).data;
}

/**
 * Returns the text of a message. Some models use another field for the text, such as "text" or
 * "text_content".
 */
function cleanMessageContent({ type, content, ...others }: RoleAction, speaker: string): unknown {
  const [, written] =
    Object.entries({ content, ...others }).find(
      ([name, value]) => /content|^text$|^message$/.test(name) && (value ?? '') !== '',
    ) ?? [];
  const text = numberToText(written);
  if (typeof text !== 'string') return text;
  const cleaned = removeMarkupAndSpeaker(text, speaker);
  return type === 'voice_message' ? toSpokenText(cleaned) : cleaned;
}

const removeMarkupAndSpeaker = (text: string, speaker: string): string =>
  removeSpeakerName(removeMarkup(text), speaker);

// The next three functions return a value unchanged if they cannot convert it.

const numberToText = (value: unknown) => (typeof value === 'number' ? String(value) : value);

function textToNumber(value: unknown) {
  // Normalize the text, because Chinese and Japanese texts may contain full-width digits and
  // commas.
  const text = typeof value === 'string' ? value.normalize('NFKC') : '';
  const number = REPAIRABLE_REPLY_FORMAT_ERRORS.amount.pattern.exec(text)?.[1];
  return number ? Number(number.replaceAll(',', '')) : value;
}

/**
 * Converts an amount to a number, even if a dot separates the thousands, as in "Rp 1.500.000,50".
 */
function textToAmount(value: unknown) {
  const isDotted =
    typeof value === 'string' && REPAIRABLE_REPLY_FORMAT_ERRORS.dottedAmount.pattern.test(value);
  if (!isDotted) return textToNumber(value);
  return textToNumber(value.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.')));
}

const toBoolean = (value: unknown) =>
  typeof value === 'string' ? value.trim().toLowerCase() === 'true' : Boolean(value);

/**
 * The conversions, in the order in which they are tried on a field. The first valid result is used.
 */
const FIELD_CONVERSIONS = [(value: unknown) => value, numberToText, textToNumber, toBoolean];
