import { toBackendLanguageCode } from '@/core/i18n';
import type { Contact, ContactVoice } from '@/model';
import {
  invertFlag,
  toOptionalIntString,
  toServerBirthday,
  toServerHeight,
} from './botFieldFormats';
import { frontendToBackendGenderMap, type BotRecord } from './botRecord';
import { omitFields } from './filterFields';
import { cutOffContact } from './textLimits';

const MAX_BACKGROUNDS = 5;

/** A role, or only its changed fields. `voice: null` removes the voice. */
export type ContactChanges = Omit<Partial<Contact>, 'voice'> & { voice?: ContactVoice | null };

const CREATION_MODES = { basic: 'BASIC', professional: 'PROFESSIONAL' } as const;

export const getBackgroundUrls = (images?: readonly unknown[] | null): string[] =>
  (images ?? [])
    .filter((image): image is string => typeof image === 'string' && image !== '')
    .slice(0, MAX_BACKGROUNDS);

const convertPersonalDetailsForServer = (role: Partial<Contact>): BotRecord => ({
  age: toOptionalIntString(role.age),
  height: toServerHeight(role.height),
  birthday: toServerBirthday(role.birthday),
  appearance: role.appearance,
  identity: role.identity,
});

/**
 * Converts changes of a role to the server's format. Omits empty texts, so that the server keeps
 * its old texts. Includes an empty list of backgrounds or an empty voice id, which clears the old
 * value.
 */
export function convertContactToServer(contact: ContactChanges): BotRecord {
  const role = cutOffContact(contact as Partial<Contact>);
  const body: BotRecord = {
    templateId: role.templateId,
    nickname: role.name,
    gender: frontendToBackendGenderMap[role.gender ?? ''],
    avatar: typeof role.avatar === 'string' ? role.avatar : undefined,
    clientBotId: role.id,
    persona: role.aiPersona,
    speakingStyle: role.speakingStyle,
    commonExpressions: role.commonExpressions,
    userPersona: role.myPersona,
    contextCount: role.memoryCount,
    backgroundImages: 'backgrounds' in role ? getBackgroundUrls(role.backgrounds) : undefined,
    minReplies: role.msgRange?.[0],
    maxReplies: role.msgRange?.[1],
    enableSummary: role.autoSummary?.enabled,
    summaryInterval: role.autoSummary?.interval,
    stickersFrequency: role.stickersFrequency,
    pokeFrequency: role.pokeFrequency,
    momentFrequency: role.momentFrequency,
    allowActionDesc: invertFlag(role.disableActionDescription),
    allowTransfer: typeof role.allowTransfer === 'boolean' ? role.allowTransfer : undefined,
    blocked: role.blocked,
    voiceId: role.voice?.voiceId,
    voiceFrequency: role.voice?.frequency,
    greeting: role.greeting,
    languageCode: role.languageCode && toBackendLanguageCode(role.languageCode),
    creationMode: role.creationMode && CREATION_MODES[role.creationMode],
    ...(role.creationMode === 'professional' ? convertPersonalDetailsForServer(role) : {}),
    description: role.intro,
    initialMeeting: role.firstMeeting,
    creatorName: role.creatorName,
    creatorMessage: role.creatorWords,
  };
  const filledFields = omitFields(body, (value) => value == null || value === '');
  return 'voice' in role && !role.voice?.voiceId ? { ...filledFields, voiceId: '' } : filledFields;
}
