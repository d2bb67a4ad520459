/** The fields that can be edited on a screen of their own. */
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

/** For these the editor has a guide text, which is longer than a field's own placeholder. */
const WITH_GUIDE: ReadonlySet<FullscreenEditId> = new Set([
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

export const hasEditorGuide = (id: FullscreenEditId) => WITH_GUIDE.has(id);
