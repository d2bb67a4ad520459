import { useEffect, useEffectEvent } from 'react';
import {
  atomStore,
  createAtomResetOnSignOut,
  getContacts,
  getGroups,
  STORAGE_KEYS,
  SyncStorage,
  useAtomValue,
} from '@/core/state';
import {
  getPhotoPickedBeforeAppRestart,
  type PhotoPickedBeforeAppRestart,
} from '@/platform/late-photo';
import { openChat } from '@/roles/openChat';
import { checkImageForAi } from './chooseImage';

/** A photo that the user picked before the app restarted. The photo is sent when its chat opens. */
const photoPickedBeforeRestartAtom = createAtomResetOnSignOut<{
  /** The role's id, or the group's conversation id (`cid`). */
  chatId: string;
  photo: PhotoPickedBeforeAppRestart;
} | null>(null);

/**
 * For groups, `chatId` is the conversation id (`cid`), but the screen needs the group's `id`.
 * Returns undefined if the chat was deleted.
 */
function findChatRoute(chatId: string): { routeId: string; isGroup: boolean } | undefined {
  // Groups and contacts are stored on the device, so they are complete as soon as the app starts.
  const group = getGroups().find(({ cid }) => cid === chatId);
  if (group) return { routeId: group.id, isGroup: true };
  const hasRole = getContacts().some(({ id }) => id === chatId);
  return hasRole ? { routeId: chatId, isGroup: false } : undefined;
}

/**
 * If Android closed the app while the user was picking a photo, opens the photo's chat, which then
 * sends the photo.
 */
export async function openChatForPhotoPickedBeforeRestart(): Promise<void> {
  const chatId = SyncStorage.getItem(STORAGE_KEYS.PHOTO_CHAT);
  if (!chatId) return;
  SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT);
  const photo = await getPhotoPickedBeforeAppRestart();
  if (!photo) return;
  const chat = findChatRoute(chatId);
  if (!chat) return;
  atomStore.set(photoPickedBeforeRestartAtom, { chatId, photo });
  // eslint-disable-next-line house/no-late-steps -- the app has just started, so the user is nowhere else
  await openChat(chat.routeId, { isGroup: chat.isGroup });
}

interface ChatInWhichPhotoWasPicked {
  isInitialLoading: boolean;
  handleSendImage: (uri: string) => unknown;
}

/**
 * If a photo was picked for this chat before a restart, sends the photo as soon as the messages are
 * loaded. `chatId` is the role's id, or the group's conversation id (`cid`).
 */
export function useSendPhotoPickedBeforeRestart(
  chatId: string | undefined,
  { isInitialLoading, handleSendImage }: ChatInWhichPhotoWasPicked,
): void {
  const pending = useAtomValue(photoPickedBeforeRestartAtom);
  const isForThisChat = pending !== null && pending.chatId === chatId;
  const photo = isForThisChat && !isInitialLoading ? pending.photo : undefined;
  const checkAndSend = useEffectEvent(async (recoveredPhoto: PhotoPickedBeforeAppRestart) => {
    const isReadable = await checkImageForAi(recoveredPhoto);
    // Send the photo even if the user has left the chat during the check. Otherwise the photo would
    // be lost, because it is no longer in the atom. `handleSendImage` still sends it to the right
    // chat.
    if (isReadable) void handleSendImage(recoveredPhoto.uri);
  });
  useEffect(() => {
    // An effect can run twice, but the photo must be sent only once, so check that the atom still
    // contains the photo.
    if (!photo || atomStore.get(photoPickedBeforeRestartAtom)?.photo !== photo) return;
    atomStore.set(photoPickedBeforeRestartAtom, null);
    void checkAndSend(photo);
  }, [photo]);
}
