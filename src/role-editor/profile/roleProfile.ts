import type { Contact } from '@/model';

/** A role as its profile shows it. */
export interface RoleProfileData extends Partial<
  Pick<
    Contact,
    | 'name'
    | 'gender'
    | 'age'
    | 'height'
    | 'birthday'
    | 'identity'
    | 'intro'
    | 'appearance'
    | 'firstMeeting'
    | 'creatorWords'
    | 'speakingStyle'
    | 'commonExpressions'
    | 'greeting'
    | 'creatorName'
  >
> {
  mode?: 'basic' | 'professional';
  /** Never a picture of the bundle. */
  avatar?: string;
}

export function profileFromContact(contact: Contact): RoleProfileData {
  const { name, gender, age, height, birthday, identity, avatar, creatorName } = contact;
  const { intro, appearance, firstMeeting, creatorWords } = contact;
  const { speakingStyle, commonExpressions, greeting } = contact;
  const isProfessional = contact.creationMode === 'professional';
  return {
    mode: isProfessional ? 'professional' : 'basic',
    avatar: typeof avatar === 'string' ? avatar : undefined,
    // A basic role is told in its persona.
    intro: isProfessional ? intro : intro || contact.aiPersona,
    ...{ name, gender, age, height, birthday, identity, creatorName },
    ...{ appearance, firstMeeting, creatorWords },
    ...{ speakingStyle, commonExpressions, greeting },
  };
}
