import { z } from 'zod';

/*
 * The schemas of message contents. A message is stored as the JSON text of one of these objects.
 * Parsing removes fields that the schema does not declare.
 */

export const textActionSchema = z.object({
  type: z.literal('text'),
  content: z.string().optional(),
});

export const stickerActionSchema = z.object({
  type: z.literal('sticker'),
  id: z.string(),
  /** The same id as `categoryId`, under the name that the server uses. Only set in uploads. */
  packId: z.string().optional(),
  categoryId: z.string().optional(),
  name: z.string(),
  image: z.string().optional(),
});

export const voiceMessageActionSchema = z.object({
  type: z.literal('voice_message'),
  /** The spoken text. */
  content: z.string(),
  /** The audio file on the device. */
  url: z.string().optional(),
  /** The URL of the audio file on the server. */
  remoteUrl: z.string().optional(),
  /** The duration in seconds. */
  duration: z.number().optional(),
  convertedAt: z.number().optional(),
  /**
   * The text-to-speech job for this message, in the form "<voice id> <job id>". Removed when the
   * audio file is on the device, or when the job has failed.
   */
  jobId: z.string().optional(),
});

const uploadStatusSchema = z.enum(['uploading', 'recognizing', 'completed', 'failed']);

export const userImageActionSchema = z.object({
  type: z.literal('user_image'),
  /** The image file on the device. */
  imageUri: z.string().optional(),
  /** The storage key of the uploaded image. Despite the field's name, not a URL. */
  qiniuUrl: z.string().optional(),
  imageId: z.string().optional(),
  status: uploadStatusSchema.optional(),
  /** Whether the image still has to be moderated. */
  auditPending: z.boolean().optional(),
  errorMsg: z.string().optional(),
  /** The AI's description of the image. */
  completion: z.string().optional(),
});

export const userVoiceActionSchema = z.object({
  type: z.literal('user_voice'),
  /** The audio file on this device. `qiniuUrl` is the storage key of the uploaded file. */
  url: z.string(),
  qiniuUrl: z.string().optional(),
  voiceId: z.string().optional(),
  status: uploadStatusSchema.optional(),
  errorMsg: z.string().optional(),
  /** The transcript of the recording. */
  completion: z.string().optional(),
  /** The duration in whole seconds. */
  duration: z.number(),
  convertedAt: z.number().optional(),
  quotedMessage: z.unknown().optional(),
});

export const transferStatusSchema = z.enum(['pending', 'received', 'rejected']);

export const transferActionSchema = z.object({
  type: z.literal('transfer'),
  id: z.string().optional(),
  /** The amount in cents. */
  amount: z.number(),
  note: z.string().optional(),
  transferRoleId: z.string().optional(),
  receiverRoleId: z.string().optional(),
  status: transferStatusSchema.optional(),
  transferTime: z.number().optional(),
  responseTime: z.number().optional(),
});

export const redPacketActionSchema = z.object({
  type: z.literal('red_packet'),
  id: z.string(),
  redPacketId: z.string(),
  redPacketName: z.string(),
  amount: z.number(),
  redPacketType: z.enum(['fixed', 'random']),
  blessing: z.string(),
  currencyType: z.enum(['pirra', 'timed_pirra']),
  status: z.enum(['issued', 'claimed', 'expired']),
  senderId: z.string(),
  senderName: z.string().optional(),
  createdAt: z.string().optional(),
  expireAt: z.string().optional(),
  claimedAt: z.string().optional(),
});

export const giftMessageActionSchema = z.object({
  type: z.literal('gift'),
  productCode: z.string(),
  giftId: z.string().optional(),
  /** "send" until the gift is opened, then "open". */
  giftAction: z.enum(['send', 'open']),
  message: z.string(),
  cabinetEntryId: z.string(),
  orderId: z.string(),
  name: z.string().optional(),
  quantity: z.number().optional(),
  price: z.number().optional(),
  coOwnerName: z.string().optional(),
  replyToGiftId: z.string().optional(),
});

export const callRecordActionSchema = z.object({
  type: z.literal('call_record'),
  callId: z.string().optional(),
  aiConversationId: z.string().optional(),
  status: z.enum(['connected', 'cancelled']),
  durationSec: z.number(),
  /** The duration as text, in the form that the chat shows. */
  durationText: z.string(),
  endedAt: z.number(),
  /** Whether the role's memories include the call. */
  memorySynced: z.boolean().optional(),
});

/**
 * A nudge by the user or by a role, which the chat shows as "X nudged Y". "Pat" and "tap" are other
 * names for the same gesture.
 */
export const patUserActionSchema = z.object({
  type: z.literal('tap'),
  target: z.string().optional(),
  /** The text that follows "X nudged Y". */
  suffix: z.string().optional(),
});

/**
 * A nudge by a role, like `tap`. The prompts ask only for `tap`, but some replies contain
 * `pat_user` instead.
 */
export const nudgeMisnamedByAiSchema = z.object({
  type: z.literal('pat_user'),
  suffix: z.string().optional(),
});

/** Changes the role's status text. Not stored as a message. */
export const changeStatusActionSchema = z.object({
  type: z.literal('change_status'),
  status_content: z.string(),
  leave: z.boolean(),
});

/** The role blocks the user. Not stored as a message. */
export const blockUserActionSchema = z.object({ type: z.literal('ban') });

export type TextMessageContent = z.infer<typeof textActionSchema>;
export type StickerMessageContent = z.infer<typeof stickerActionSchema>;
export type RoleVoiceMessageContent = z.infer<typeof voiceMessageActionSchema>;
export type UserImageMessageContent = z.infer<typeof userImageActionSchema>;
export type UserVoiceMessageContent = z.infer<typeof userVoiceActionSchema>;
export type TransferMessageContent = z.infer<typeof transferActionSchema>;
export type RedPacketMessageContent = z.infer<typeof redPacketActionSchema>;
export type GiftMessageContent = z.infer<typeof giftMessageActionSchema>;
export type EndedCallMessageContent = z.infer<typeof callRecordActionSchema>;
export type NudgeMessageContent = z.infer<typeof patUserActionSchema>;
export type NudgeMisnamedByAi = z.infer<typeof nudgeMisnamedByAiSchema>;
