/**
 * The steps of a save, in their order. If a step fails, the value is `editing` again.
 * - `checkingAvatar`: the server is checking a new avatar. Skipped if no check is running.
 * - `reviewing`: the server reviews the texts, and a sheet shows the progress.
 * - `storing`: the server is storing the role.
 * - `accepted`: the server has stored an existing role, and the app is updating its own data.
 *   Skipped for new roles.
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
