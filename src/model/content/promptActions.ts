import { z } from 'zod';
import { changeStatusActionSchema, stickerActionSchema, voiceMessageActionSchema } from './actions';

const clampOffenseLevel = (level: number): number => Math.min(10, Math.max(0, level));

/**
 * An action in the reply of a model, such as a text or a transfer. The prompt describes these
 * actions to the model.
 */
export const promptActionSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('text'), content: z.string() }),
  voiceMessageActionSchema,
  z.object({
    type: z.literal('recalled_message'),
    /** The text of a message that the role sends and then takes back. */
    content: z.string(),
    thoughts: z.array(z.string()),
  }),
  stickerActionSchema,
  z.object({ type: z.literal('tap'), suffix: z.string() }),
  z.object({ type: z.literal('transfer'), amount: z.number(), note: z.string().default('') }),
  z.object({
    type: z.literal('ban'),
    offense_level: z.number().transform(clampOffenseLevel).optional(),
  }),
  changeStatusActionSchema,
  z.object({
    type: z.literal('change_tap_suffix'),
    suffix: z.string(),
    reason: z.string().optional(),
  }),
  z.object({
    type: z.literal('create_memory'),
    memory_content: z.string(),
    importance_score: z.number().min(0).max(10),
  }),
  z.object({
    type: z.literal('wx_post_draft'),
    post_content: z.string(),
    share_worthy: z.number().min(0).max(10),
  }),
  z.object({ type: z.literal('wx_like'), id: z.string() }),
  z.object({
    type: z.literal('wx_comment'),
    id: z.string(),
    comment_content: z.string(),
    reply_to: z.string().optional(),
  }),
  z.object({ type: z.literal('ignore') }),
]);

type ActionDescribedInPrompt = z.infer<typeof promptActionSchema>;

/** Every reply must contain an action of at least one of these types. */
const ACTION_TYPES_MAKING_REPLY_VALID = new Set<ActionDescribedInPrompt['type']>([
  'text',
  'ban',
  'recalled_message',
]);

export const promptActionsArraySchema = z
  .array(promptActionSchema)
  .refine((actions) => actions.some(({ type }) => ACTION_TYPES_MAKING_REPLY_VALID.has(type)), {
    message: 'At least one text, recalled_message, or ban action is required',
  });
