import type { RoleEditorSettings } from './fields';

/** A field that was typed and emptied again is a change too: the record has it now. */
export const isDirty = ({
  baseline,
  settings,
}: {
  baseline?: RoleEditorSettings | null;
  settings?: RoleEditorSettings | null;
}): boolean => baseline !== settings && JSON.stringify(baseline) !== JSON.stringify(settings);
