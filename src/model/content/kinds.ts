import type { z } from 'zod';
import {
  patUserActionSchema,
  rolePatActionSchema,
  stickerActionSchema,
  textActionSchema,
  transferActionSchema,
  voiceMessageActionSchema,
} from './actions';
import type { StoredAction } from './readContent';
import { roleRecalledMessageActionSchema } from './recalled';

/** What a stored message can be. */
export type ContentKind = StoredAction['type'];

export type ActionOfKind<Kind extends ContentKind> = Extract<StoredAction, { type: Kind }>;

interface KindFacts {
  /** How a role says it; nothing when a role cannot say it by itself. */
  formOfRole: z.ZodObject<{ type: z.ZodLiteral<string> }> | null;
  /** The chat shows it when a role sends it. */
  isShownOfRole?: boolean;
  /** It stands in a bubble beside its sender, and not as a line of the chat. */
  isSpoken?: boolean;
  /** The chat list tells of it when a role sends it. */
  isNewsOfRole?: boolean;
  /** The user can take it back. */
  isRecallableByUser?: boolean;
  /** A role can take it back. */
  isRecallableByRole?: boolean;
  /** It is uploaded and put into words before a role can read it. */
  isMedia?: boolean;
}

/** What holds for each kind everywhere. What a room makes of a kind stands in that room. */
const KIND_FACTS = {
  text: {
    formOfRole: textActionSchema,
    isShownOfRole: true,
    isSpoken: true,
    isNewsOfRole: true,
    isRecallableByUser: true,
    isRecallableByRole: true,
  },
  voice_message: {
    formOfRole: voiceMessageActionSchema,
    isShownOfRole: true,
    isSpoken: true,
    isNewsOfRole: true,
    isRecallableByRole: true,
  },
  sticker: {
    formOfRole: stickerActionSchema,
    isShownOfRole: true,
    isSpoken: true,
    isRecallableByUser: true,
    isRecallableByRole: true,
  },
  transfer: {
    formOfRole: transferActionSchema,
    isShownOfRole: true,
    isSpoken: true,
    isNewsOfRole: true,
  },
  red_packet: { formOfRole: null, isShownOfRole: true, isSpoken: true, isNewsOfRole: true },
  gift: { formOfRole: null, isShownOfRole: true, isSpoken: true, isNewsOfRole: true },
  tap: { formOfRole: patUserActionSchema, isShownOfRole: true, isNewsOfRole: true },
  pat_user: { formOfRole: rolePatActionSchema, isShownOfRole: true },
  recalled_message: {
    formOfRole: roleRecalledMessageActionSchema,
    isShownOfRole: true,
    isNewsOfRole: true,
  },
  call_record: { formOfRole: null, isShownOfRole: true },
  user_image: { formOfRole: null, isShownOfRole: true, isRecallableByUser: true, isMedia: true },
  user_voice: { formOfRole: null, isRecallableByUser: true, isMedia: true },
  group_hint: { formOfRole: null },
} satisfies Record<ContentKind, KindFacts>;

/** What a role can say, each kind in its form. */
export const FORMS_OF_ROLE = Object.values(KIND_FACTS).flatMap(
  ({ formOfRole }) => formOfRole ?? [],
);

/** The kinds for which something holds. Stored contents are not checked, so any text can be asked. */
export const kindsThat = (fact: keyof KindFacts): ReadonlySet<string> =>
  new Set(
    Object.entries<KindFacts>(KIND_FACTS)
      .filter(([, facts]) => facts[fact])
      .map(([kind]) => kind),
  );

/** What a room makes of each kind of content. The type check names a kind that is missing. */
export type ForEachKind<Result, Context extends unknown[] = []> = {
  [Kind in ContentKind]: (action: ActionOfKind<Kind>, ...context: Context) => Result;
};

/** What a room makes of this action; nothing when an unchecked content is of no known kind. */
export function applyKind<Result, Context extends unknown[]>(
  each: ForEachKind<Result, Context>,
  action: StoredAction,
  ...context: Context
): Result | undefined {
  if (!Object.hasOwn(each, action.type)) return undefined;
  const apply = each[action.type] as (action: StoredAction, ...context: Context) => Result;
  return apply(action, ...context);
}
