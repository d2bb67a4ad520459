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
  chatId: string;
  photo: PhotoPickedBeforeAppRestart;
} | null>(null);

/** Returns the id of the role or group to which the chat belongs, or undefined if it was deleted. */
function findRoleOrGroupId(chatId: string): string | undefined {
  // Groups and contacts are stored on the device, so they are complete as soon as the app starts.
  const group = getGroups().find(({ cid }) => cid === chatId);
  return group?.id ?? getContacts().find(({ id }) => id === chatId)?.id;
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
  const roleOrGroupId = findRoleOrGroupId(chatId);
  if (!roleOrGroupId) return;
  atomStore.set(photoPickedBeforeRestartAtom, { chatId, photo });
  // eslint-disable-next-line house/no-late-steps -- the app has just started, so the user is nowhere else
  await openChat(roleOrGroupId);
}

interface ChatInWhichPhotoWasPicked {
  isInitialLoading: boolean;
  handleSendImage: (uri: string) => unknown;
}

/**
 * If a photo was picked for this chat before a restart, sends the photo as soon as the messages are
 * loaded.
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
