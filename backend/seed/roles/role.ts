import type { BotFields } from '../../bots/botRecord';

/** The people who can be met, with what is the same about them in every language. */
export const people = {
  noa: { gender: 'FEMALE', voiceId: 'f003', age: '29', height: '165cm', birthday: '04-17' },
  elias: { gender: 'MALE', voiceId: 'm002', age: '38', height: '183cm', birthday: '12-01' },
  mika: { gender: 'FEMALE', voiceId: 'f005' },
  theo: { gender: 'MALE', voiceId: 'm001' },
  kit: { gender: 'NEUTRAL', voiceId: 'm003' },
  ada: { gender: 'FEMALE', voiceId: 'f006', age: '34', height: '172cm', birthday: '11-09' },
  wren: { gender: 'MALE', voiceId: 'm004', age: '71', height: '168cm', birthday: '02-28' },
} satisfies Record<string, BotFields>;

export type Person = keyof typeof people;

/**
 * The first paragraph of a persona tells of the role's life, in sentences that the built-in
 * companion can say of itself; what follows is for real models.
 */
type Texts = Required<
  Pick<
    BotFields,
    'nickname' | 'description' | 'greeting' | 'persona' | 'speakingStyle' | 'commonExpressions'
  >
> &
  Pick<BotFields, 'identity' | 'appearance' | 'initialMeeting' | 'creatorMessage'>;

export type RoleTexts = Record<Person, Texts>;
