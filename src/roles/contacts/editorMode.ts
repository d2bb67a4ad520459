/** Basic roles are described in a few texts, and professional roles in many fields. */
export type EditorMode = 'basic' | 'professional';

/**
 * Returns the mode for a value from the server or a route parameter. Returns `basic` for unknown
 * values.
 */
export const toEditorMode = ({ remoteMode }: { remoteMode?: string | null }): EditorMode =>
  remoteMode?.toLowerCase() === 'professional' ? 'professional' : 'basic';
