/** Basic roles are described in a few texts, professional ones in many fields. */
export type EditorMode = 'basic' | 'professional';

/** Returns the mode for a value from the server or a route parameter. Unknown values mean basic. */
export const toEditorMode = ({ remoteMode }: { remoteMode?: string | null }): EditorMode =>
  remoteMode?.toLowerCase() === 'professional' ? 'professional' : 'basic';
