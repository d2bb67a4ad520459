import type { EditorMode } from '@/roles/contacts';

export interface Nicknames {
  userNickname?: string;
  creatorNickname?: string;
}

/** Who is named as the creator of a new role. */
export const defaultCreatorNameForMode = (
  mode: EditorMode,
  { userNickname = '', creatorNickname = '' }: Nicknames,
): string => (mode === 'professional' && creatorNickname.trim()) || userNickname.trim();

/** A name that the user has typed stays; the default follows the mode. */
export function creatorNameAfterModeSwitch({
  currentName,
  fromMode,
  toMode,
  ...nicknames
}: Nicknames & { currentName?: string; fromMode: EditorMode; toMode: EditorMode }): string {
  const name = currentName?.trim() ?? '';
  const isTyped = name !== '' && name !== defaultCreatorNameForMode(fromMode, nicknames);
  return isTyped ? name : defaultCreatorNameForMode(toMode, nicknames);
}
