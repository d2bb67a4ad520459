import type { Contact } from '@/model';
import type { RoleProfileData } from '@/role-editor';
import { backendToFrontendGenderMap, type BotRecord, type TemplateRole } from '@/roles';

/** A template is the app's own, whoever wrote it. */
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

/** A published role, with the same record as the app has it. */
export function profileFromBot(bot: BotRecord, role: Contact): RoleProfileData {
  const { gender, age, height, birthday, identity, intro, appearance } = role;
  const { firstMeeting, creatorWords, speakingStyle, commonExpressions, greeting } = role;
  return {
    mode: role.creationMode === 'professional' ? 'professional' : 'basic',
    name: bot.nickname || role.name,
    avatar: typeof bot.avatar === 'string' ? bot.avatar : undefined,
    ...{ gender, age, height, birthday, identity, intro, appearance },
    ...{ firstMeeting, creatorWords, speakingStyle, commonExpressions, greeting },
    creatorName: role.creatorName,
  };
}
