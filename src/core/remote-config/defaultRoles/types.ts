import type { Contact } from '@/model';

type RoleText =
  'name' | 'lastMessage' | 'aiPersona' | 'speakingStyle' | 'commonExpressions' | 'myPersona';

/** What a role says and is, in one language. */
export type RoleTexts = Record<RoleText, string>;

export type DefaultRoleId = 'ai_105' | 'ai_106' | 'ai_107' | 'ai_108' | 'ai_109';

export type DefaultRoleTexts = Record<DefaultRoleId, RoleTexts>;

/** A role as a new user's list starts with it. */
export type RoleSeed = RoleTexts &
  Required<
    Pick<
      Contact,
      'id' | 'gender' | 'avatar' | 'memoryCount' | 'status' | 'isBusy' | 'blocked' | 'msgRange'
    >
  >;
