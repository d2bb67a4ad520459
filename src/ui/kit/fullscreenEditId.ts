/** The fields whose text can be edited in the full-screen editor. */
export type FullscreenEditId =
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

/** For these fields, the editor shows a guide, which is longer than the field's placeholder. */
const FIELDS_WITH_GUIDE: ReadonlySet<FullscreenEditId> = new Set([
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

export const hasEditorGuide = (id: FullscreenEditId) => FIELDS_WITH_GUIDE.has(id);
