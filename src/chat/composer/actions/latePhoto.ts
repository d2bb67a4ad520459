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
import { takePhotoPickedBeforeRestart, type RecoveredPhoto } from '@/platform/late-photo';
import { openChat } from '@/roles/openChat';
import { pickReadableImage } from './chooseImage';

/**
 * A photo that was picked before a restart, with the id of its chat. The chat sends the photo when
 * it opens.
 */
const latePhotoAtom = accountAtom<{ chatId: string; photo: RecoveredPhoto } | null>(null);

/**
 * Finds the chat that a photo was picked for, and returns its id for routes. `chatId` is the id
 * that the composer uses. For groups, this is the conversation id (`cid`) instead of the group's
 * `id`.
 */
function findChatOfPhoto(chatId: string): { routeId: string; isGroup: boolean } | undefined {
  const group = getGroups().find(({ cid }) => cid === chatId);
  if (group) return { routeId: group.id, isGroup: true };
  const hasRole = getContacts().some(({ id }) => id === chatId);
  return hasRole ? { routeId: chatId, isGroup: false } : undefined;
}

/**
 * Finishes sending a photo if Android closed the app while the user was picking it. Android passes
 * the photo to the restarted app. This function opens the chat of the photo, which then sends it.
 * Tries this only once: if it fails, the user must pick the photo again.
 */
export async function openChatOfLatePhoto(): Promise<void> {
  const chatId = SyncStorage.getItem(STORAGE_KEYS.PHOTO_CHAT);
  if (!chatId) return;
  SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT);
  const photo = await takePhotoPickedBeforeRestart();
  if (!photo) return;
  const chat = findChatOfPhoto(chatId);
  if (!chat) return;
  store.set(latePhotoAtom, { chatId, photo });
  // eslint-disable-next-line house/no-late-steps -- the app has just started, so the user is nowhere else
  await openChat(chat.routeId, { isGroup: chat.isGroup });
}

interface PhotoChatInput {
  isInitialLoading: boolean;
  handleSendImage: (uri: string) => unknown;
}

/**
 * If a photo was picked for this chat before a restart, sends the photo as soon as the messages are
 * loaded. Also sends the photo if the user leaves the chat while the file is being checked.
 */
export function useSendLatePhoto(
  chatId: string | undefined,
  { isInitialLoading, handleSendImage }: PhotoChatInput,
): void {
  const latePhoto = useAtomValue(latePhotoAtom);
  const isForThisChat = latePhoto !== null && latePhoto.chatId === chatId;
  const photo = isForThisChat && !isInitialLoading ? latePhoto.photo : undefined;
  const sendImage = useEffectEvent((uri: string) => void handleSendImage(uri));
  useEffect(() => {
    // An effect can run twice, but the photo must be sent only once, so check that the atom still
    // contains the photo.
    if (!photo || store.get(latePhotoAtom)?.photo !== photo) return;
    store.set(latePhotoAtom, null);
    const checkAndSend = async () => {
      const uri = await pickReadableImage(async () => photo);
      if (uri) sendImage(uri);
    };
    void checkAndSend();
  }, [photo]);
}
