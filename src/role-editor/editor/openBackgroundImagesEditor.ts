import { router } from 'expo-router';
import { atomStore, roleBackgroundsAtom } from '@/core/state';
import type { RoleEditorSettings } from '../rules';
import type { RoleSettingsUpdater } from './roleDraft';

const haveSameItems = (a: string[], b: string[]) =>
  a.length === b.length && a.every((item, index) => item === b[index]);

/**
 * Opens the screen on which the user edits the role's background images. When the user returns, the
 * images are copied to the form.
 */
export function openBackgroundImagesEditor(
  role: RoleEditorSettings,
  setSettingsFromUser: (update: RoleSettingsUpdater) => void,
): void {
  const copyToForm = (images: string[]) =>
    setSettingsFromUser((now) =>
      // Do not set an equal list, because it would count as an unsaved change.
      haveSameItems(images, now.backgrounds ?? []) ? now : { ...now, backgrounds: images },
    );
  atomStore.set(roleBackgroundsAtom, { role, onClose: copyToForm });
  router.push('/chat/roleBackground');
}
