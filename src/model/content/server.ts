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
import { roleRecalledMessageActionSchema, userRecalledMessageActionSchema } from './recalled';

/*
 * What may travel to and from the server. It is stricter than what the device keeps, and it drops
 * quotes and everything else that the server does not store.
 */

const serverTextSchema = z.object({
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
    serverTextSchema,
    stickerActionSchema,
    userImageActionSchema,
    voiceMessageActionSchema,
  ]),
});

export const serverRoleRecalledMessageActionSchema = roleRecalledMessageActionSchema.extend({
  originalPayload: z.discriminatedUnion('type', [
    serverTextSchema,
    stickerActionSchema,
    voiceMessageActionSchema,
  ]),
});

export const serverRecalledMessageActionSchema = z.union([
  serverUserRecalledMessageActionSchema,
  serverRoleRecalledMessageActionSchema,
]);

export const serverMsgSchema = z.union([
  serverTextSchema,
  userImageActionSchema,
  voiceMessageActionSchema,
  stickerActionSchema,
  patUserActionSchema,
  serverTransferActionSchema,
  redPacketActionSchema,
  callRecordActionSchema,
  serverRecalledMessageActionSchema,
  serverGiftActionSchema,
]);

export type ServerMessageContent = z.infer<typeof serverMsgSchema>;
