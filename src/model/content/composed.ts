import { z } from 'zod';
import {
  blockUserActionSchema,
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
import { ROLE_ACTION_SCHEMAS } from './kinds';
import { recalledMessageActionSchema } from './recalled';

/**
 * What a role can do in the `messages` list of a reply: send a message, change its status or block
 * the user.
 */
export const messageActionSchema = z.discriminatedUnion('type', [
  changeStatusActionSchema,
  blockUserActionSchema,
  ...ROLE_ACTION_SCHEMAS,
]);

export const MESSAGE_ACTION_TYPES: ReadonlySet<string> = new Set(
  messageActionSchema.options.map(({ shape }) => shape.type.value),
);

/**
 * Most message contents that the chat can show. Do not use this schema to validate messages,
 * because some contents are missing, such as red packets.
 */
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
