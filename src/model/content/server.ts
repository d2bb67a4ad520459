import { z } from 'zod';
import {
  callRecordActionSchema,
  giftMessageActionSchema,
  patUserActionSchema,
  redPacketActionSchema,
  stickerActionSchema,
  transferActionSchema,
  transferStatusSchema,
  userImageActionSchema,
  voiceMessageActionSchema,
} from './actions';
import type { MessageContentKind } from './kinds';
import { roleRecalledMessageActionSchema, userRecalledMessageActionSchema } from './recalled';

/*
 * The server's schemas of message contents. They are stricter than the schemas of the device.
 * Parsing with them removes quotes and all other fields that the server does not store.
 */

const serverTextMessageSchema = z.object({
  type: z.literal('text'),
  content: z.string().min(1),
});

export const serverTransferActionSchema = transferActionSchema.extend({
  id: z.string(),
  note: z.string(),
  transferRoleId: z.string(),
  receiverRoleId: z.string(),
  status: transferStatusSchema,
  transferTime: z.number(),
});

export const serverGiftActionSchema = giftMessageActionSchema.pick({
  type: true,
  productCode: true,
  giftId: true,
  giftAction: true,
  message: true,
  cabinetEntryId: true,
  orderId: true,
});

export const serverUserRecalledMessageActionSchema = userRecalledMessageActionSchema.extend({
  originalPayload: z.discriminatedUnion('type', [
    serverTextMessageSchema,
    stickerActionSchema,
    userImageActionSchema,
    voiceMessageActionSchema,
  ]),
});

export const serverRoleRecalledMessageActionSchema = roleRecalledMessageActionSchema.extend({
  originalPayload: z.discriminatedUnion('type', [
    serverTextMessageSchema,
    stickerActionSchema,
    voiceMessageActionSchema,
  ]),
});

export const serverRecalledMessageActionSchema = z.union([
  serverUserRecalledMessageActionSchema,
  serverRoleRecalledMessageActionSchema,
]);

/**
 * The server's schema for each kind of message, or null if messages of this kind are never
 * uploaded.
 */
const UPLOAD_SCHEMAS_BY_MESSAGE_KIND = {
  text: serverTextMessageSchema,
  user_image: userImageActionSchema,
  voice_message: voiceMessageActionSchema,
  sticker: stickerActionSchema,
  tap: patUserActionSchema,
  transfer: serverTransferActionSchema,
  red_packet: redPacketActionSchema,
  call_record: callRecordActionSchema,
  recalled_message: serverRecalledMessageActionSchema,
  gift: serverGiftActionSchema,
  // On the server, the user's recordings have the same format as the voice messages of roles.
  user_voice: voiceMessageActionSchema,
  pat_user: null,
  group_hint: null,
} satisfies Record<MessageContentKind, z.ZodType | null>;

export const serverMsgSchema = z.union(
  Object.values(UPLOAD_SCHEMAS_BY_MESSAGE_KIND).filter((schema) => schema !== null),
);

/**
 * Whether messages of a kind are never uploaded. Accepts any string, because stored kinds are not
 * validated.
 */
export const isNeverUploadedMessageKind = (kind: string): boolean =>
  Object.hasOwn(UPLOAD_SCHEMAS_BY_MESSAGE_KIND, kind) &&
  UPLOAD_SCHEMAS_BY_MESSAGE_KIND[kind as MessageContentKind] === null;

export type ServerMessageContent = z.infer<typeof serverMsgSchema>;
