/** What people ask a role about itself that no persona answers. */
export const curiosities = [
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
 * What people say that wants an answer of its own, in the order in which their words are held
 * against it.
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
  ...curiosities,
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

/** What else people talk about. A question about the role goes before these. */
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

export type Curiosity = (typeof curiosities)[number];
export type Remark = Exclude<(typeof remarks)[number], Curiosity>;
export type Subject = (typeof subjects)[number];
export type Topic = Remark | Curiosity | Subject;

/** What questions want to know about a role. */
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

/** Who speaks of these is in no mood for jokes, nor for a while after it. */
export const heavyTopics: ReadonlySet<Topic> = new Set([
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
