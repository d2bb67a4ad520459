import { accountAtom, store } from '@/core/state';
import type { RoleProfileData } from '../profile/roleProfile';

const previewedRoleAtom = accountAtom<RoleProfileData | null>(null);

/**
 * What the background editor shows over the pictures. In its address the texts would stay in the
 * browser's history, and long ones do not fit.
 */
export const handToPreview = (role: RoleProfileData): void => store.set(previewedRoleAtom, role);

/** The role as the editor had it. After a reload there is none. */
export const getPreviewedRole = (): RoleProfileData | null => store.get(previewedRoleAtom);
