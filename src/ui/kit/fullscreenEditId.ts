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

/** Fields for which the editor shows a long guide instead of the field's short placeholder. */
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
