/**
 * The steps of a save, in their order. If a step fails, the save ends, and the value is `editing`
 * again.
 * - `checkingAvatar`: waits until the server has checked a new avatar. Skipped if no check is
 *   running.
 * - `reviewing`: the server reviews the texts, and a sheet shows the progress.
 * - `storing`: waits until the server has stored the role.
 * - `accepted`: the server has stored the changes of an existing role, and the app is updating its
 *   own data, such as the avatars of groups. Skipped for new roles.
 * - `saved`: the editor closes.
 */
export type RoleSaveStep =
  'editing' | 'checkingAvatar' | 'reviewing' | 'storing' | 'accepted' | 'saved';

/**
 * Whether a loading screen covers the form, so that the user cannot leave the editor. False during
 * the step `reviewing`, in which a sheet covers the form instead.
 */
export const isRoleEditorLockedBySaving = (step: RoleSaveStep): boolean =>
  step === 'checkingAvatar' || step === 'storing' || step === 'accepted';
