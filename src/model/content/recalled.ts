import { z } from 'zod';
import {
  stickerActionSchema,
  userImageActionSchema,
  userVoiceActionSchema,
  voiceMessageActionSchema,
} from './actions';

const recalledTextSchema = z.object({
  type: z.literal('text'),
  content: z.string(),
  quotedMessage: z.unknown().optional(),
});

export const roleRecalledMessageActionSchema = z.object({
  type: z.literal('recalled_message'),
  source: z.literal('assistant_generated'),
  originalType: z.enum(['text', 'sticker', 'voice_message']),
  originalPayload: z.discriminatedUnion('type', [
    recalledTextSchema,
    stickerActionSchema,
    voiceMessageActionSchema,
  ]),
  /** What the role thought when it recalled the message. */
  innerThoughts: z.array(z.string()).optional(),
});

export const userRecalledMessageActionSchema = z.object({
  type: z.literal('recalled_message'),
  source: z.literal('user_manual').optional(),
  originalType: z.enum(['text', 'sticker', 'user_image', 'user_voice']),
  originalPayload: z.discriminatedUnion('type', [
    recalledTextSchema,
    stickerActionSchema,
    userImageActionSchema,
    userVoiceActionSchema,
  ]),
  /** Whether the role had seen the message before the user recalled it. */
  recallState: z.enum(['seen', 'unseen']),
  recalledAt: z.number(),
});

export const recalledMessageActionSchema = z.union([
  userRecalledMessageActionSchema,
  roleRecalledMessageActionSchema,
]);

export type RoleRecalledMessageAction = z.infer<typeof roleRecalledMessageActionSchema>;
export type UserRecalledMessageAction = z.infer<typeof userRecalledMessageActionSchema>;
export type RecalledMessageAction = z.infer<typeof recalledMessageActionSchema>;
