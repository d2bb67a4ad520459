import type { z } from 'zod';
import {
  nudgeMisnamedByAiSchema,
  patUserActionSchema,
  stickerActionSchema,
  textActionSchema,
  transferActionSchema,
  voiceMessageActionSchema,
} from './actions';
import type { ParsedMessageContent } from './parseMessageContent';
import { roleRecalledMessageActionSchema } from './recalled';

export type MessageContentKind = ParsedMessageContent['type'];

export type MessageContentOfKind<Kind extends MessageContentKind> = Extract<
  ParsedMessageContent,
  { type: Kind }
>;

interface MessageKindProperties {
  /** The schema of this kind of message in an AI reply, or null if the AI cannot send it. */
  roleSchema: z.ZodObject<{ type: z.ZodLiteral<string> }> | null;
  /** Whether the chat shows messages of this kind from roles. */
  isShownFromRole?: boolean;
  /**
   * Whether the message has a bubble beside the sender's avatar. Messages without a bubble are
   * shown as a centred line.
   */
  hasBubble?: boolean;
  /**
   * Whether the list of chats previews a role's messages of this kind and counts them as unread.
   */
  isPreviewedFromRole?: boolean;
  isRecallableByUser?: boolean;
  isRecallableByRole?: boolean;
  /**
   * Whether messages of this kind must be uploaded and converted to text before the AI can read
   * them.
   */
  isMedia?: boolean;
}

/**
 * The properties of each kind of message. Contains only properties that several parts of the app
 * use.
 */
const MESSAGE_KIND_PROPERTIES = {
  text: {
    roleSchema: textActionSchema,
    isShownFromRole: true,
    hasBubble: true,
    isPreviewedFromRole: true,
    isRecallableByUser: true,
    isRecallableByRole: true,
  },
  voice_message: {
    roleSchema: voiceMessageActionSchema,
    isShownFromRole: true,
    hasBubble: true,
    isPreviewedFromRole: true,
    isRecallableByRole: true,
  },
  sticker: {
    roleSchema: stickerActionSchema,
    isShownFromRole: true,
    hasBubble: true,
    isRecallableByUser: true,
    isRecallableByRole: true,
  },
  transfer: {
    roleSchema: transferActionSchema,
    isShownFromRole: true,
    hasBubble: true,
    isPreviewedFromRole: true,
  },
  red_packet: {
    roleSchema: null,
    isShownFromRole: true,
    hasBubble: true,
    isPreviewedFromRole: true,
  },
  gift: { roleSchema: null, isShownFromRole: true, hasBubble: true, isPreviewedFromRole: true },
  tap: { roleSchema: patUserActionSchema, isShownFromRole: true, isPreviewedFromRole: true },
  pat_user: { roleSchema: nudgeMisnamedByAiSchema, isShownFromRole: true },
  recalled_message: {
    roleSchema: roleRecalledMessageActionSchema,
    isShownFromRole: true,
    isPreviewedFromRole: true,
  },
  call_record: { roleSchema: null, isShownFromRole: true },
  user_image: { roleSchema: null, isShownFromRole: true, isRecallableByUser: true, isMedia: true },
  user_voice: { roleSchema: null, isRecallableByUser: true, isMedia: true },
  group_hint: { roleSchema: null },
} satisfies Record<MessageContentKind, MessageKindProperties>;

export const ROLE_ACTION_SCHEMAS = Object.values(MESSAGE_KIND_PROPERTIES).flatMap(
  ({ roleSchema }) => roleSchema ?? [],
);

/**
 * Returns the kinds of messages for which a property is true. The result is a set of strings, so
 * that `has` also accepts stored kinds, which are not validated.
 */
export const getMessageKindsWith = (property: keyof MessageKindProperties): ReadonlySet<string> =>
  new Set(
    Object.entries<MessageKindProperties>(MESSAGE_KIND_PROPERTIES)
      .filter(([, facts]) => facts[property])
      .map(([kind]) => kind),
  );

/** A handler function for each kind of message. The type check reports missing kinds. */
export type MessageKindHandlers<Result, Context extends unknown[] = []> = {
  [Kind in MessageContentKind]: (action: MessageContentOfKind<Kind>, ...context: Context) => Result;
};

/** Calls the handler for the message's kind. Returns undefined if the kind is unknown. */
export function callHandlerForMessageKind<Result, Context extends unknown[]>(
  handlers: MessageKindHandlers<Result, Context>,
  action: ParsedMessageContent,
  ...context: Context
): Result | undefined {
  if (!Object.hasOwn(handlers, action.type)) return undefined;
  // The cast is necessary, because TypeScript cannot infer that `handlers[action.type]` accepts
  // this action.
  const handle = handlers[action.type] as (
    action: ParsedMessageContent,
    ...context: Context
  ) => Result;
  return handle(action, ...context);
}
