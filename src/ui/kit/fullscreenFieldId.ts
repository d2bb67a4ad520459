export type FullscreenFieldId =
  | 'aiPersona'
  | 'speakingStyle'
  | 'commonExpressions'
  | 'memories'
  | 'myPersona'
  | 'summaryPrompt'
  | 'summary'
  | 'greeting'
  | 'appearance'
  | 'identity'
  | 'intro'
  | 'firstMeeting'
  | 'creatorWords'
  | 'creatorName';

/** Fields for which the editor shows a long guide instead of the field's short placeholder. */
const FIELDS_WITH_WRITING_GUIDE: ReadonlySet<FullscreenFieldId> = new Set([
  'aiPersona',
  'speakingStyle',
  'commonExpressions',
  'greeting',
  'appearance',
  'identity',
  'intro',
  'firstMeeting',
  'creatorWords',
]);

export const hasWritingGuide = (id: FullscreenFieldId) => FIELDS_WITH_WRITING_GUIDE.has(id);
