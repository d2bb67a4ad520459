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
import { FORMS_OF_ROLE } from './kinds';
import { recalledMessageActionSchema } from './recalled';

/** What a role can do in a message: what is kept, and what only takes effect. */
export const messageActionSchema = z.discriminatedUnion('type', [
  changeStatusActionSchema,
  banActionSchema,
  ...FORMS_OF_ROLE,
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
