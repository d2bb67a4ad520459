import { useEffect, useEffectEvent } from 'react';
import {
  accountAtom,
  getContacts,
  getGroups,
  STORAGE_KEYS,
  store,
  SyncStorage,
  useAtomValue,
} from '@/core/state';
import { takeLatePhoto, type LatePhoto } from '@/platform/late-photo';
import { openChat } from '@/roles/openChat';
import { takePicture } from './choosePicture';

/** A photo on its way to the chat for which it was chosen. */
const latePhotoAtom = accountAtom<{ chatId: string; photo: LatePhoto } | null>(null);

/**
 * Android may end the app while its user is in the album, and starts it anew for the answer. The user
 * is then led back into the chat, which sends the photo.
 */
export async function bringLatePhoto(): Promise<void> {
  const chatId = SyncStorage.getItem(STORAGE_KEYS.PHOTO_CHAT);
  if (!chatId) return;
  SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT);
  const photo = await takeLatePhoto();
  const group = getGroups().find(({ cid }) => cid === chatId);
  if (!photo || !(group ?? getContacts().some(({ id }) => id === chatId))) return;
  store.set(latePhotoAtom, { chatId, photo });
  // eslint-disable-next-line house/no-late-steps -- the app has only just begun
  await openChat(group?.id ?? chatId, { isGroup: !!group });
}

interface PhotoChat {
  isInitialLoading: boolean;
  handleSendImage: (uri: string) => unknown;
}

/** Sends it, as soon as the chat's messages are there. */
export function useLatePhoto(
  chatId: string | undefined,
  { isInitialLoading, handleSendImage }: PhotoChat,
): void {
  const late = useAtomValue(latePhotoAtom);
  const photo = late && late.chatId === chatId && !isInitialLoading ? late.photo : undefined;
  const send = useEffectEvent((uri: string) => void handleSendImage(uri));
  useEffect(() => {
    if (!photo) return;
    store.set(latePhotoAtom, null);
    void takePicture(
      async () => photo,
      (uri) => send(uri),
    );
  }, [photo]);
}
