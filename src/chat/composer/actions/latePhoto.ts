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
import { checkPickedImage } from './chooseImage';

/**
 * A photo that was picked before a restart, with the id of its chat. The chat sends the photo when
 * it opens.
 */
const latePhotoAtom = accountAtom<{ chatId: string; photo: LatePhoto } | null>(null);

/**
 * If Android closed the app while the user was picking a photo, Android passes the photo to the
 * restarted app. Opens the chat that the photo is for, which then sends it.
 */
export async function openChatOfLatePhoto(): Promise<void> {
  const chatId = SyncStorage.getItem(STORAGE_KEYS.PHOTO_CHAT);
  if (!chatId) return;
  SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT);
  const photo = await takeLatePhoto();
  if (!photo) return;
  const group = getGroups().find(({ cid }) => cid === chatId);
  const hasRole = getContacts().some(({ id }) => id === chatId);
  if (!group && !hasRole) return;
  store.set(latePhotoAtom, { chatId, photo });
  // eslint-disable-next-line house/no-late-steps -- the app has just started, so the user is nowhere else
  await openChat(group?.id ?? chatId, { isGroup: group !== undefined });
}

interface PhotoChat {
  isInitialLoading: boolean;
  handleSendImage: (uri: string) => unknown;
}

/**
 * If a photo was picked for this chat before a restart, sends the photo as soon as the messages are
 * loaded.
 */
export function useSendLatePhoto(
  chatId: string | undefined,
  { isInitialLoading, handleSendImage }: PhotoChat,
): void {
  const latePhoto = useAtomValue(latePhotoAtom);
  const isReady = latePhoto?.chatId === chatId && !isInitialLoading;
  const photo = isReady ? latePhoto?.photo : undefined;
  const sendImage = useEffectEvent((uri: string) => void handleSendImage(uri));
  useEffect(() => {
    if (!photo) return;
    store.set(latePhotoAtom, null);
    void checkPickedImage(Promise.resolve(photo), (uri) => sendImage(uri));
  }, [photo]);
}
