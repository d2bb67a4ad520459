import { z } from 'zod';
import { isUploaded } from '../files/addresses';

const text = (longest: number) => z.string().max(longest);
const frequency = z.enum(['always', 'sometimes', 'never']);

/** Who the role is. A change of any of these makes a new version of its settings. */
const personaShape = z.object({
  nickname: text(200).min(1),
  gender: z.enum(['MALE', 'FEMALE', 'NEUTRAL']),
  avatar: text(1000),
  backgroundImages: z.array(text(1000)).max(5),
  persona: text(20000),
  speakingStyle: text(2000),
  commonExpressions: text(3000),
  greeting: text(100),
  creationMode: z.enum(['BASIC', 'PROFESSIONAL']),
  age: text(20),
  height: text(20),
  birthday: text(10),
  appearance: text(500),
  identity: text(20),
  description: text(3000),
  initialMeeting: text(500),
  creatorName: text(20),
  creatorMessage: text(500),
});

/** How its owner chats with it; nobody else sees these. */
const chatSettingsShape = z.object({
  userPersona: text(5000),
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
  voiceId: text(200),
  voiceFrequency: frequency,
  languageCode: text(10),
});

export const botShape = personaShape.extend(chatSettingsShape.shape).partial();

export const newBotShape = botShape
  .required({ nickname: true })
  .extend({ clientBotId: text(100).optional(), templateId: text(100).optional() });

export type BotFields = z.infer<typeof botShape>;

export const changesPersona = (fields: BotFields): boolean =>
  Object.keys(fields).some((name) => name in personaShape.shape);

function withoutChatSettings(fields: BotFields): BotFields {
  return Object.fromEntries(
    Object.entries(fields).filter(([name]) => !(name in chatSettingsShape.shape)),
  );
}

/**
 * A role as others see it. Of its pictures they get those that were uploaded here: any other server
 * would learn from its own who looks at the role.
 */
export function toPublicFields(fields: BotFields): BotFields {
  const { avatar, backgroundImages, ...others } = withoutChatSettings(fields);
  return {
    ...others,
    ...(avatar !== undefined && { avatar: isUploaded(avatar) ? avatar : '' }),
    ...(backgroundImages && { backgroundImages: backgroundImages.filter(isUploaded) }),
  };
}
