import type { Contact } from '@/model';
import type { RoleProfileData } from '@/role-editor';
import { backendToFrontendGenderMap, type BotRecord, type TemplateRole } from '@/roles';

/** Builds the data that a template's page shows. The app itself is named as the creator. */
export const profileFromTemplate = (template: TemplateRole): RoleProfileData => ({
  mode: 'basic',
  name: template.name,
  avatar: template.avatar,
  gender: backendToFrontendGenderMap[template.gender ?? ''],
  intro: template.details || template.intro,
  speakingStyle: template.speakingStyle,
  commonExpressions: template.commonExpressions,
  greeting: template.greeting,
  creatorName: 'Ombrin',
});

/**
 * Builds the data for the page of a published role. `bot` and `role` are the same role, in the
 * server's and in the app's format.
 */
export function profileFromBot(bot: BotRecord, role: Contact): RoleProfileData {
  return {
    mode: role.creationMode === 'professional' ? 'professional' : 'basic',
    name: bot.nickname || role.name,
    avatar: typeof bot.avatar === 'string' ? bot.avatar : undefined,
    gender: role.gender,
    age: role.age,
    height: role.height,
    birthday: role.birthday,
    identity: role.identity,
    intro: role.intro,
    appearance: role.appearance,
    firstMeeting: role.firstMeeting,
    creatorWords: role.creatorWords,
    speakingStyle: role.speakingStyle,
    commonExpressions: role.commonExpressions,
    greeting: role.greeting,
    creatorName: role.creatorName,
  };
}
