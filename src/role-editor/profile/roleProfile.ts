import type { Contact } from '@/model';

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
  /** URL of the avatar. Missing if the avatar is an image that is bundled with the app. */
  avatar?: string;
}

export function profileFromContact(contact: Contact): RoleProfileData {
  const isProfessional = contact.creationMode === 'professional';
  return {
    mode: isProfessional ? 'professional' : 'basic',
    avatar: typeof contact.avatar === 'string' ? contact.avatar : undefined,
    // Basic roles usually have no introduction, so show their persona.
    intro: isProfessional ? contact.intro : contact.intro || contact.aiPersona,
    name: contact.name,
    gender: contact.gender,
    age: contact.age,
    height: contact.height,
    birthday: contact.birthday,
    identity: contact.identity,
    creatorName: contact.creatorName,
    appearance: contact.appearance,
    firstMeeting: contact.firstMeeting,
    creatorWords: contact.creatorWords,
    speakingStyle: contact.speakingStyle,
    commonExpressions: contact.commonExpressions,
    greeting: contact.greeting,
  };
}
