import { z } from 'zod';
import { isOnThisServer } from '../files/addresses';

const textUpTo = (maxLength: number) => z.string().max(maxLength);
const frequency = z.enum(['always', 'sometimes', 'never']);

/** Fields that describe the role. Changing any of them creates a new version of its settings. */
const personaSchema = z.object({
  nickname: textUpTo(200).min(1),
  gender: z.enum(['MALE', 'FEMALE', 'NEUTRAL']),
  avatar: textUpTo(1000),
  backgroundImages: z.array(textUpTo(1000)).max(5),
  persona: textUpTo(20000),
  speakingStyle: textUpTo(2000),
  commonExpressions: textUpTo(3000),
  greeting: textUpTo(100),
  creationMode: z.enum(['BASIC', 'PROFESSIONAL']),
  age: textUpTo(20),
  height: textUpTo(20),
  birthday: textUpTo(10),
  appearance: textUpTo(500),
  identity: textUpTo(20),
  description: textUpTo(3000),
  initialMeeting: textUpTo(500),
  creatorName: textUpTo(20),
  creatorMessage: textUpTo(500),
});

/** How the owner chats with the role. Nobody else can see these fields. */
const chatSettingsSchema = z.object({
  userPersona: textUpTo(5000),
  contextCount: z.number().int().min(0).max(100),
  minReplies: z.number().int().min(0),
  maxReplies: z.number().int().min(0),
  enableSummary: z.boolean(),
  summaryInterval: z.number().int().min(10),
  stickersFrequency: frequency,
  pokeFrequency: frequency,
  momentFrequency: frequency,
  allowActionDesc: z.boolean(),
  allowTransfer: z.boolean(),
  blocked: z.boolean(),
  voiceId: textUpTo(200),
  voiceFrequency: frequency,
  languageCode: textUpTo(10),
});

export const botSchema = personaSchema.extend(chatSettingsSchema.shape).partial();

export const newBotSchema = botSchema
  .required({ nickname: true })
  .extend({ clientBotId: textUpTo(100).optional(), templateId: textUpTo(100).optional() });

export type BotFields = z.infer<typeof botSchema>;

export const changesPersona = (fields: BotFields): boolean =>
  Object.keys(fields).some((name) => name in personaSchema.shape);

function withoutChatSettings(fields: BotFields): BotFields {
  return Object.fromEntries(
    Object.entries(fields).filter(([name]) => !(name in chatSettingsSchema.shape)),
  );
}

/**
 * Returns the fields that other users may see. Images from other servers are left out, because
 * those servers would learn who looks at the role.
 */
export function toPublicFields(fields: BotFields): BotFields {
  const publicFields = withoutChatSettings(fields);
  const { avatar, backgroundImages } = publicFields;
  if (avatar !== undefined && !isOnThisServer(avatar)) publicFields.avatar = '';
  if (backgroundImages) publicFields.backgroundImages = backgroundImages.filter(isOnThisServer);
  return publicFields;
}
