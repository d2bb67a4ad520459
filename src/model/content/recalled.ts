/*
 * Describes messages that a user or a role has taken back, with the original content kept in
 * `originalPayload`, whose own `type` selects the schema that parses it.
 */
import { z } from 'zod';
import {
  stickerActionSchema,
  userImageActionSchema,
  userVoiceActionSchema,
  voiceMessageActionSchema,
} from './actions';

/**
 * Unlike `textActionSchema`, this requires the text and declares `quotedMessage`, because parsing
 * would otherwise remove the quote.
 */
const recalledTextMessageSchema = z.object({
  type: z.literal('text'),
  content: z.string(),
  quotedMessage: z.unknown().optional(),
});

export const roleRecalledMessageActionSchema = z.object({
  type: z.literal('recalled_message'),
  source: z.literal('assistant_generated'),
  originalType: z.enum(['text', 'sticker', 'voice_message']),
  originalPayload: z.discriminatedUnion('type', [
    recalledTextMessageSchema,
    stickerActionSchema,
    voiceMessageActionSchema,
  ]),
  /** What the role thought when it recalled the message. */
  innerThoughts: z.array(z.string()).optional(),
});

/**
 * `source` may be absent here, so a recall without it can only match as the user's.
 */
export const userRecalledMessageActionSchema = z.object({
  type: z.literal('recalled_message'),
  source: z.literal('user_manual').optional(),
  originalType: z.enum(['text', 'sticker', 'user_image', 'user_voice']),
  originalPayload: z.discriminatedUnion('type', [
    recalledTextMessageSchema,
    stickerActionSchema,
    userImageActionSchema,
    userVoiceActionSchema,
  ]),
  /** Whether the role had seen the message before the user recalled it. */
  recallState: z.enum(['seen', 'unseen']),
  recalledAt: z.number(),
});

/**
 * Both schemas share one `type`, so it cannot select between them. `source` keeps them apart:
 * "assistant_generated" fails the first schema, and a missing source fails the second.
 */
export const recalledMessageActionSchema = z.union([
  userRecalledMessageActionSchema,
  roleRecalledMessageActionSchema,
]);

export type MessageRecalledByRole = z.infer<typeof roleRecalledMessageActionSchema>;
export type MessageRecalledByUser = z.infer<typeof userRecalledMessageActionSchema>;
export type RecalledMessage = z.infer<typeof recalledMessageActionSchema>;
