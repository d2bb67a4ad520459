import { toFrontendLanguageCode } from '@/core/i18n';
import type { AutoSummary, Contact, ContactVoice } from '@/model';
import {
  invertFlag,
  toClientHeight,
  toOptionalIntString,
  toServerBirthday,
} from './botFieldFormats';
import { backendToFrontendGenderMap, type BotRecord } from './botRecord';
import { getBackgroundUrls } from './convertContactToBot';
import { defaultMemoryEnhanceSetting } from './defaults';
import { omitFields } from './filterFields';
import { toReviewStatus } from './reviewStatus';

const CREATION_MODES = { BASIC: 'basic', PROFESSIONAL: 'professional' } as const;

function toReplyCountRange({ minReplies, maxReplies }: BotRecord): [number, number] | undefined {
  if (minReplies === undefined && maxReplies === undefined) return undefined;
  return [minReplies ?? maxReplies ?? 1, maxReplies ?? minReplies ?? 1];
}

function toAutoSummary({ enableSummary, summaryInterval }: BotRecord): AutoSummary | undefined {
  if (enableSummary === undefined) return undefined;
  return {
    enabled: enableSummary ?? false,
    interval: summaryInterval ?? defaultMemoryEnhanceSetting.autoSummary.interval,
    lastSummaryIndex: 0,
    prompt: '',
    summary: '',
  };
}

const isNullish = (value: unknown): boolean => value == null;

const toVoice = ({ voiceId, voiceFrequency, voiceName }: BotRecord): ContactVoice | undefined =>
  voiceId || voiceFrequency
    ? (omitFields({ voiceId, frequency: voiceFrequency, voiceName }, isNullish) as ContactVoice)
    : undefined;

function toBackgrounds({ backgroundImages, backgroundImage }: BotRecord): string[] | undefined {
  const images = getBackgroundUrls(backgroundImages?.length ? backgroundImages : [backgroundImage]);
  return images.length ? images : undefined;
}

/**
 * Converts a bot, the server's record of a role, to the app's format. Fields that the bot lacks are
 * left out, so that a merge with the role on the device keeps the device's values.
 */
export function convertContactToClient(bot: BotRecord): Contact {
  const fields = {
    id: bot.clientBotId || bot.id,
    serverId: bot.id,
    templateId: bot.templateId,
    name: bot.nickname,
    gender: backendToFrontendGenderMap[bot.gender ?? ''],
    avatar: bot.avatar,
    backgrounds: toBackgrounds(bot),
    aiPersona: bot.persona,
    speakingStyle: bot.speakingStyle,
    commonExpressions: bot.commonExpressions,
    myPersona: bot.userPersona,
    memoryCount: bot.contextCount,
    msgRange: toReplyCountRange(bot),
    autoSummary: toAutoSummary(bot),
    stickersFrequency: bot.stickersFrequency,
    pokeFrequency: bot.pokeFrequency,
    momentFrequency: bot.momentFrequency,
    disableSticker: invertFlag(bot.allowStickers),
    disableTap: invertFlag(bot.allowPoke),
    disableActionDescription: invertFlag(bot.allowActionDesc),
    allowTransfer: typeof bot.allowTransfer === 'boolean' ? bot.allowTransfer : undefined,
    blocked: bot.blocked,
    voice: toVoice(bot),
    greeting: bot.greeting,
    languageCode: bot.languageCode && toFrontendLanguageCode(bot.languageCode),
    creationMode: bot.creationMode && CREATION_MODES[bot.creationMode],
    age: toOptionalIntString(bot.age),
    height: toClientHeight(bot.height),
    birthday: toServerBirthday(bot.birthday) ?? bot.birthday,
    appearance: bot.appearance,
    identity: bot.identity,
    intro: bot.description ?? bot.intro,
    firstMeeting: bot.initialMeeting ?? bot.firstMeeting,
    creatorName: bot.creatorName,
    creatorWords: bot.creatorMessage ?? bot.creatorWords,
    deleted: bot.deleted,
    pinned: bot.pinnedAt === undefined ? undefined : bot.pinnedAt !== null,
    pinnedAt: bot.pinnedAt,
    reviewStatus: toReviewStatus(bot.reviewStatus, bot.status),
    viewerStatus: bot.viewerStatus,
    canChat: bot.canChat,
    canEdit: bot.canEdit,
    canEditReason: bot.canEditReason,
    settingVersion: bot.settingVersion,
    ownVersion: bot.templateId ? bot.settingVersion : undefined,
    roleType: bot.roleType,
  };
  // The server may send null for any field, so remove all null values. The remaining fields form a
  // contact.
  return omitFields(fields, isNullish) as unknown as Contact;
}

/**
 * Converts the full record of a bot to the app's format. If the bot has no images, sets empty
 * values, so that a merge also removes the deleted images from the device.
 */
export const convertBotDetailToClient = (bot: BotRecord): Contact => ({
  ...convertContactToClient(bot),
  avatar: bot.avatar ?? '',
  backgrounds: getBackgroundUrls(bot.backgroundImages),
});
