/** Questions about the role that need an answer even if the persona does not have one. */
export const roleQuestions = [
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
 * Topics of messages that need an answer of their own. The first one that matches is used, so the
 * order matters.
 */
export const remarks = [
  'crisis',
  'boundary',
  'complaint',
  'doubt',
  'reason',
  'confusion',
  'goOn',
  'teaser',
  ...roleQuestions,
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

/** All other topics. Questions about the role are checked before them. */
export const subjects = [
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

export type RoleQuestion = (typeof roleQuestions)[number];
export type Remark = Exclude<(typeof remarks)[number], RoleQuestion>;
export type Subject = (typeof subjects)[number];
export type Topic = Remark | RoleQuestion | Subject;

/** What a question about the role can ask for. */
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

export type Theme = (typeof themes)[number];

/** After messages about these topics, the role makes no jokes for a while. */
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
