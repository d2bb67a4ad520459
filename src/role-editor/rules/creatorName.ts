import type { RoleEditorMode } from '@/roles/contacts';

/**
 * The nicknames of a role's author, as a user of the app and as a creator. The role can show
 * either.
 */
export interface AuthorNicknames {
  userNickname?: string;
  creatorNickname?: string;
}

/**
 * Returns the default name of a role's creator. In `professional` mode, this is the user's nickname
 * as a creator, if there is one.
 */
export const defaultCreatorNameForMode = (
  mode: RoleEditorMode,
  { userNickname = '', creatorNickname = '' }: AuthorNicknames,
): string => (mode === 'professional' && creatorNickname.trim()) || userNickname.trim();

/**
 * Returns the creator's name after a switch to another mode: the name that the user has entered, or
 * the default name of the new mode.
 */
export function creatorNameAfterModeSwitch({
  currentName,
  fromMode,
  toMode,
  ...nicknames
}: AuthorNicknames & {
  currentName?: string;
  fromMode: RoleEditorMode;
  toMode: RoleEditorMode;
}): string {
  const name = currentName?.trim() ?? '';
  const isUserInput = name !== '' && name !== defaultCreatorNameForMode(fromMode, nicknames);
  return isUserInput ? name : defaultCreatorNameForMode(toMode, nicknames);
}
