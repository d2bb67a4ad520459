/** Whether a role is told in a few words, or in every detail. */
export type EditorMode = 'basic' | 'professional';

/** How to edit a role whose stored mode, or an address, says `remoteMode`. */
export const toEditorMode = ({ remoteMode }: { remoteMode?: string | null }): EditorMode =>
  remoteMode?.toLowerCase() === 'professional' ? 'professional' : 'basic';
