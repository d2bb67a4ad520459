import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { atomStore, roleBackgroundsAtom } from '@/core/state';
import type { RoleEditorSettings } from '../rules';
import type { RoleSettingsUpdater } from './roleDraft';

/**
 * Opens the screen on which the user edits the role's background images. That screen changes the
 * images in `roleBackgroundsAtom`.
 */
export function openBackgroundImagesEditor(role: RoleEditorSettings): void {
  atomStore.set(roleBackgroundsAtom, { role, images: role.backgrounds ?? [] });
  router.push('/chat/roleBackground');
}

const haveSameItems = (a: string[], b: string[]) =>
  a.length === b.length && a.every((item, index) => item === b[index]);

/**
 * When the user returns from the screen for editing background images, copies the images to the
 * form and clears `roleBackgroundsAtom`.
 */
export function useCopyEditedBackgroundsToForm(
  roleId: string,
  setSettingsFromUser: (update: RoleSettingsUpdater) => void,
): void {
  useFocusEffect(
    useCallback(() => {
      const edited = atomStore.get(roleBackgroundsAtom);
      // The images may belong to another role, whose form is open on a screen below this one in the
      // navigation stack. Leave the images to that form.
      if (edited?.role.id !== roleId) return;
      atomStore.set(roleBackgroundsAtom, null);
      // Do not set an equal list, because it would count as an unsaved change.
      setSettingsFromUser((now) =>
        haveSameItems(edited.images, now.backgrounds ?? [])
          ? now
          : { ...now, backgrounds: edited.images },
      );
    }, [roleId, setSettingsFromUser]),
  );
}
