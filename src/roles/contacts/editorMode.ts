/**
 * The mode in which a role was created. `basic`: a few texts describe the role. `professional`:
 * many separate fields describe the role.
 */
export type RoleEditorMode = 'basic' | 'professional';

/** Converts the mode from the server or a route parameter. Unknown values become `basic`. */
export const toEditorMode = ({ remoteMode }: { remoteMode?: string | null }): RoleEditorMode =>
  remoteMode?.toLowerCase() === 'professional' ? 'professional' : 'basic';
