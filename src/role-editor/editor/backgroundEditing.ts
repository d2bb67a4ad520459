import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { atomStore, createAtomResetOnSignOut, roleBackgroundsAtom, useAtom } from '@/core/state';
import { resolveBackgrounds } from '@/roles/contacts';
import { profileFromContact, type RoleProfileData } from '../profile/roleProfile';
import type { RoleEditorSettings } from '../rules';
import type { RoleSettingsUpdater } from './roleDraft';

/*
 * The role editor and the background editor are two screens, which exchange data in three steps:
 * 1. `openBackgroundImagesEditor` passes the images as route parameters, and the role for the preview in
 *    `previewedRoleAtom`.
 * 2. The background editor writes each change to `roleBackgroundsAtom`.
 * 3. `useCopyEditedBackgroundsToForm` copies the changed images to the form when the user returns.
 */

/**
 * The role that the background editor shows in its preview. An atom instead of a route parameter,
 * because route parameters are too short for long texts, and stay in the browser's history.
 */
const previewedRoleAtom = createAtomResetOnSignOut<RoleProfileData | null>(null);

/**
 * Returns the role that the background editor shows in its preview. Null after the user has
 * reloaded the page in a browser.
 */
export const getPreviewedRole = (): RoleProfileData | null => atomStore.get(previewedRoleAtom);

/** Returns the role's background images, or the image behind its chat if the role has none. */
const getShownBackgrounds = ({ backgrounds, background }: RoleEditorSettings): string[] =>
  resolveBackgrounds({ backgrounds, background });

export function openBackgroundImagesEditor(settings: RoleEditorSettings): void {
  const backgrounds = getShownBackgrounds(settings);
  atomStore.set(roleBackgroundsAtom, null);
  // If the role has no introduction, `profileFromContact` returns the persona instead. The preview
  // must not show the persona, so use the original introduction.
  atomStore.set(previewedRoleAtom, {
    ...profileFromContact(settings),
    intro: settings.intro,
  });
  router.push({
    pathname: '/chat/roleBackground',
    // `background` is used if `backgrounds` is not valid JSON, for example because the user has
    // edited the URL in the browser.
    params: { background: backgrounds[0] ?? '', backgrounds: JSON.stringify(backgrounds) },
  });
}

const haveSameItems = (a: string[], b: string[]) =>
  a.length === b.length && a.every((item, index) => item === b[index]);

/** Copies the edited backgrounds to the form when the user returns from the background editor. */
export function useCopyEditedBackgroundsToForm(
  setSettingsFromUser: (update: RoleSettingsUpdater) => void,
): void {
  const [editedBackgrounds, setEditedBackgrounds] = useAtom(roleBackgroundsAtom);
  useFocusEffect(
    useCallback(() => {
      if (!editedBackgrounds) return;
      setEditedBackgrounds(null);
      setSettingsFromUser((now) =>
        haveSameItems(editedBackgrounds, getShownBackgrounds(now))
          ? now
          : { ...now, backgrounds: editedBackgrounds },
      );
    }, [editedBackgrounds, setEditedBackgrounds, setSettingsFromUser]),
  );
}
