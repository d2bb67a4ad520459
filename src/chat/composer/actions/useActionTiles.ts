import { useContact } from '@/roles/contacts';
import { ACTION_TILES, PICTURE_TILE, type ActionTile } from './actionTiles';
import { useHasScreen } from './useHasScreen';

/** What the user can do here beside writing. */
export function useActionTiles(contactId: string, canSendPictures: boolean): ActionTile[] {
  const { contact } = useContact(contactId);
  const hasScreen = useHasScreen();
  return ACTION_TILES.filter(
    ({ name, screens, isOffered }) =>
      (name !== PICTURE_TILE || canSendPictures) &&
      screens.every(hasScreen) &&
      (isOffered?.(contact) ?? true),
  );
}
