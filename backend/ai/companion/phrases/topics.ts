/** Topics of questions about the role that need an answer even if the persona contains none. */
export const roleQuestionTopics = [
  'andYou',
  'choice',
  'ownName',
  'age',
  'dwelling',
  'ownDay',
  'rest',
  'plans',
  'meal',
  'musing',
  'fondness',
  'grudge',
  'proposal',
  'partner',
  'song',
  'favourite',
  'experience',
] as const;

/**
 * Topics of messages with special answers. The first matching topic is used, so the order matters.
 */
export const personalTopics = [
  'crisis',
  'boundary',
  'complaint',
  'doubt',
  'reason',
  'confusion',
  'goOn',
  'teaser',
  ...roleQuestionTopics,
  'selfDoubt',
  'bedtime',
  'leaving',
  'greeting',
  'wellBeing',
  'identity',
  'openEnd',
  'joke',
  'story',
  'clock',
  'confiding',
  'company',
  'meeting',
  'photo',
  'insult',
  'apology',
  'grief',
  'heartbreak',
  'sadness',
  'concern',
  'sigh',
  'worry',
  'pressure',
  'anger',
  'illness',
  'tiredness',
  'birthday',
  'holiday',
  'thanks',
  'affection',
  'compliment',
  'recommendation',
  'bigStep',
  'joy',
  'relief',
  'boredom',
  'together',
  'plea',
  'laughter',
  'advice',
  'shrug',
  'agreement',
] as const;

/** All other topics. They are only checked after questions about the role. */
export const subjectTopics = [
  'pets',
  'romance',
  'family',
  'friends',
  'work',
  'study',
  'food',
  'music',
  'films',
  'travel',
  'home',
  'weather',
  'sport',
  'money',
  'upcoming',
] as const;

export type RoleQuestionTopic = (typeof roleQuestionTopics)[number];
export type PersonalTopic = Exclude<(typeof personalTopics)[number], RoleQuestionTopic>;
export type SubjectTopic = (typeof subjectTopics)[number];
export type Topic = PersonalTopic | RoleQuestionTopic | SubjectTopic;

/** Themes of questions about the role. */
export const themes = [
  'self',
  'work',
  'home',
  'origin',
  'pets',
  'family',
  'food',
  'music',
  'hobbies',
] as const;

export type QuestionTheme = (typeof themes)[number];

/** Topics after which the role makes no jokes for a while. */
export const painfulTopics: ReadonlySet<Topic> = new Set([
  'crisis',
  'grief',
  'heartbreak',
  'sadness',
  'concern',
  'worry',
  'pressure',
  'anger',
  'illness',
]);
