import { act, renderHook } from '@testing-library/react-native';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { checkImageForAi } from './chooseImage';
import {
  openChatForPhotoPickedBeforeRestart,
  useSendPhotoPickedBeforeRestart,
} from './recoveredPhoto';

jest.mock('./chooseImage', () => ({ checkImageForAi: jest.fn() }));
jest.mock('@/platform/late-photo', () => ({
  getPhotoPickedBeforeAppRestart: async () => ({ uri: 'photo.jpg' }),
}));
jest.mock('@/roles/openChat', () => ({ openChat: async () => undefined }));

test('a photo is sent to its chat, even if the screen shows another chat after the check', async () => {
  setContacts(() => [{ id: 'noa', name: 'Noa' }]);
  SyncStorage.setItem(STORAGE_KEYS.PHOTO_CHAT, 'noa');
  await openChatForPhotoPickedBeforeRestart();

  let finishCheck = (_isReadable: boolean) => {};
  jest.mocked(checkImageForAi).mockReturnValue(new Promise((resolve) => (finishCheck = resolve)));
  const sentPhotos: string[] = [];
  const { rerender } = renderHook(
    (chatId: string) =>
      useSendPhotoPickedBeforeRestart(chatId, {
        isInitialLoading: false,
        handleSendImage: (uri) => sentPhotos.push(`${uri} to ${chatId}`),
      }),
    { initialProps: 'noa' },
  );
  rerender('mia');
  await act(async () => finishCheck(true));
  expect(sentPhotos).toEqual(['photo.jpg to noa']);
  expect(checkImageForAi).toHaveBeenCalledTimes(1);
});
