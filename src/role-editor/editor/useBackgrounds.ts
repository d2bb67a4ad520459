import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { roleBackgroundsAtom, store, useAtom } from '@/core/state';
import { resolveBackgrounds } from '@/roles/contacts';
import { profileFromContact } from '../profile/roleProfile';
import type { RoleEditorSettings } from '../rules';
import { handToPreview } from './previewedRole';
import type { SettingsUpdate } from './useRoleForm';

const isSame = (a: string[], b: string[]) =>
  a.length === b.length && a.every((item, index) => item === b[index]);

/** What the screen with the pictures opens with, which may be the private one behind the chat. */
const getPictures = ({ backgrounds, background }: RoleEditorSettings): string[] =>
  resolveBackgrounds({ backgrounds, background });

/**
 * Takes over the background pictures from the screen on which they are edited. Returns what opens
 * that screen.
 */
export function useBackgrounds(
  getSettings: () => RoleEditorSettings,
  setSettingsFromUser: (update: SettingsUpdate) => void,
): () => void {
  const [edited, setEdited] = useAtom(roleBackgroundsAtom);
  useFocusEffect(
    useCallback(() => {
      if (!edited) return;
      setEdited(null);
      setSettingsFromUser((now) =>
        isSame(edited, getPictures(now)) ? now : { ...now, backgrounds: edited },
      );
    }, [edited, setEdited, setSettingsFromUser]),
  );

  return useCallback(() => {
    const settings = getSettings();
    const pictures = getPictures(settings);
    store.set(roleBackgroundsAtom, null);
    // The profile of a basic role shows its persona; here the introduction is meant.
    handToPreview({ ...profileFromContact(settings), intro: settings.intro });
    router.push({
      pathname: '/chat/roleBackground',
      params: { background: pictures[0] ?? '', backgrounds: JSON.stringify(pictures) },
    });
  }, [getSettings]);
}
