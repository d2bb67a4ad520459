import { z } from 'zod';
import { isOnThisServer } from '../files/fileUrls';

const createTextSchema = (maxLength: number) => z.string().max(maxLength);
const frequencySchema = z.enum(['always', 'sometimes', 'never']);

/**
 * Fields that describe the role. Changing any of these fields creates a new version of the role's
 * settings.
 */
const roleProfileSchema = z.object({
  nickname: createTextSchema(200).min(1),
  gender: z.enum(['MALE', 'FEMALE', 'NEUTRAL']),
  avatar: createTextSchema(1000),
  backgroundImages: z.array(createTextSchema(1000)).max(5),
  persona: createTextSchema(20000),
  speakingStyle: createTextSchema(2000),
  commonExpressions: createTextSchema(3000),
  greeting: createTextSchema(100),
  creationMode: z.enum(['BASIC', 'PROFESSIONAL']),
  age: createTextSchema(20),
  height: createTextSchema(20),
  birthday: createTextSchema(10),
  appearance: createTextSchema(500),
  identity: createTextSchema(20),
  description: createTextSchema(3000),
  initialMeeting: createTextSchema(500),
  creatorName: createTextSchema(20),
  creatorMessage: createTextSchema(500),
});

/** The owner's settings for the chat with the role. Other users cannot see these fields. */
const chatSettingsSchema = z.object({
  userPersona: createTextSchema(5000),
  contextCount: z.number().int().min(0).max(100),
  minReplies: z.number().int().min(0),
  maxReplies: z.number().int().min(0),
  enableSummary: z.boolean(),
  summaryInterval: z.number().int().min(10),
  stickersFrequency: frequencySchema,
  pokeFrequency: frequencySchema,
  momentFrequency: frequencySchema,
  allowActionDesc: z.boolean(),
  allowTransfer: z.boolean(),
  blocked: z.boolean(),
  voiceId: createTextSchema(200),
  voiceFrequency: frequencySchema,
  languageCode: createTextSchema(10),
});

export const roleFieldsSchema = roleProfileSchema.extend(chatSettingsSchema.shape).partial();

export const newRoleSchema = roleFieldsSchema.required({ nickname: true }).extend({
  clientBotId: createTextSchema(100).optional(),
  templateId: createTextSchema(100).optional(),
});

export type RoleFields = z.infer<typeof roleFieldsSchema>;

export const hasRoleProfileFields = (fields: RoleFields): boolean =>
  Object.keys(fields).some((name) => name in roleProfileSchema.shape);

function omitChatSettings(fields: RoleFields): RoleFields {
  return Object.fromEntries(
    Object.entries(fields).filter(([name]) => !(name in chatSettingsSchema.shape)),
  );
}

/**
 * Returns the fields that other users may see. Leaves out images on other servers, because loading
 * an image would reveal the viewer to that server.
 */
export function removePrivateFields(fields: RoleFields): RoleFields {
  const publicFields = omitChatSettings(fields);
  const { avatar, backgroundImages } = publicFields;
  if (avatar !== undefined && !isOnThisServer(avatar)) publicFields.avatar = '';
  if (backgroundImages) publicFields.backgroundImages = backgroundImages.filter(isOnThisServer);
  return publicFields;
}
