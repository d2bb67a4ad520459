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
import type { ContentKind } from './kinds';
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

/** What each kind becomes on its way to the server. One without a form stays on the device. */
const SERVER_FORMS = {
  text: serverTextSchema,
  user_image: userImageActionSchema,
  voice_message: voiceMessageActionSchema,
  sticker: stickerActionSchema,
  tap: patUserActionSchema,
  transfer: serverTransferActionSchema,
  red_packet: redPacketActionSchema,
  call_record: callRecordActionSchema,
  recalled_message: serverRecalledMessageActionSchema,
  gift: serverGiftActionSchema,
  // A voice there, too.
  user_voice: voiceMessageActionSchema,
  pat_user: null,
  group_hint: null,
} satisfies Record<ContentKind, z.ZodType | null>;

export const serverMsgSchema = z.union(Object.values(SERVER_FORMS).filter((form) => form !== null));

/** Stored contents are not checked, so any kind can be asked. */
export const staysOnDevice = (kind: string): boolean =>
  Object.hasOwn(SERVER_FORMS, kind) && SERVER_FORMS[kind as ContentKind] === null;

export type ServerMessageContent = z.infer<typeof serverMsgSchema>;
