import { z } from 'zod';
import {
  banActionSchema,
  callRecordActionSchema,
  changeStatusActionSchema,
  giftMessageActionSchema,
  patUserActionSchema,
  stickerActionSchema,
  textActionSchema,
  transferActionSchema,
  userImageActionSchema,
  voiceMessageActionSchema,
} from './actions';
import { recalledMessageActionSchema, roleRecalledMessageActionSchema } from './recalled';

/** What a role can do in a message. */
export const messageActionSchema = z.discriminatedUnion('type', [
  textActionSchema,
  voiceMessageActionSchema,
  roleRecalledMessageActionSchema,
  stickerActionSchema,
  changeStatusActionSchema,
  transferActionSchema,
  banActionSchema,
  patUserActionSchema,
]);

export const MESSAGE_ACTION_TYPES: ReadonlySet<string> = new Set(
  messageActionSchema.options.map(({ shape }) => shape.type.value),
);

/** What a chat bubble can show. */
export const aiUiSchema = z.union([
  textActionSchema,
  userImageActionSchema,
  voiceMessageActionSchema,
  recalledMessageActionSchema,
  stickerActionSchema,
  patUserActionSchema,
  transferActionSchema,
  callRecordActionSchema,
  giftMessageActionSchema,
]);
