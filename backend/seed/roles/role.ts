import type { RoleFields } from '../../bots/botRecord';

/** All roles that come with the backend, with the fields that are the same in every language. */
export const seedRoles = {
  noa: { gender: 'FEMALE', voiceId: 'f003', age: '29', height: '165cm', birthday: '04-17' },
  elias: { gender: 'MALE', voiceId: 'm002', age: '38', height: '183cm', birthday: '12-01' },
  mika: { gender: 'FEMALE', voiceId: 'f005' },
  theo: { gender: 'MALE', voiceId: 'm001' },
  kit: { gender: 'NEUTRAL', voiceId: 'm003' },
  ada: { gender: 'FEMALE', voiceId: 'f006', age: '34', height: '172cm', birthday: '11-09' },
  wren: { gender: 'MALE', voiceId: 'm004', age: '71', height: '168cm', birthday: '02-28' },
  iris: { gender: 'FEMALE', voiceId: 'f001', age: '29', height: '170cm', birthday: '05-16' },
  selma: { gender: 'FEMALE', voiceId: 'f002', age: '46', height: '166cm', birthday: '08-03' },
  tobi: { gender: 'NEUTRAL', voiceId: 'm003' },
  marlow: { gender: 'MALE', voiceId: 'm002', age: '52', height: '181cm', birthday: '10-31' },
  lena: { gender: 'FEMALE', voiceId: 'f004' },
  oskar: { gender: 'MALE', voiceId: 'm001' },
  vega: { gender: 'NEUTRAL', voiceId: 'f005' },
  finn: { gender: 'MALE', voiceId: 'm004' },
} satisfies Record<string, RoleFields>;

export type SeedRoleName = keyof typeof seedRoles;

/**
 * Texts of a role. Write the first paragraph of the persona as simple sentences about the role's
 * life: without a language model, the backend builds its replies from these sentences.
 */
type RoleProfileTexts = Required<
  Pick<
    RoleFields,
    'nickname' | 'description' | 'greeting' | 'persona' | 'speakingStyle' | 'commonExpressions'
  >
> &
  Pick<RoleFields, 'identity' | 'appearance' | 'initialMeeting' | 'creatorMessage'>;

/**
 * The roles whose texts are in the folder `browsable/`. The texts of all other roles are in the
 * files beside this file.
 */
type PublicRoleName = 'iris' | 'selma' | 'tobi' | 'marlow' | 'lena' | 'oskar' | 'vega' | 'finn';

export type PublicRoleTexts = Record<PublicRoleName, RoleProfileTexts>;
export type CoreRoleTexts = Record<Exclude<SeedRoleName, PublicRoleName>, RoleProfileTexts>;
