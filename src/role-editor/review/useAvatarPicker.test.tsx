import { act, renderHook } from '@testing-library/react-native';
import '@/core/i18n';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import type { MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useAvatarPicker } from './useAvatarPicker';

jest.mock('@/core/uploads', () => ({ checkImage: jest.fn() }));

test('of two new avatars, the one that was picked last is used, whichever check ends first', async () => {
  const finishCheck: Record<string, () => void> = {};
  jest.mocked(checkImage).mockImplementation(
    (uri) =>
      new Promise((resolve) => {
        finishCheck[uri] = () =>
          resolve({ success: true, imageUrl: `${uri}.jpg` } as ImageCheckResult);
      }),
  );
  const onAccepted = jest.fn();
  const { result } = renderHook(() => useAvatarPicker(onAccepted));
  act(() => result.current.cropModal.onConfirm('first' as MetadataFreeImageUri));
  act(() => result.current.cropModal.onConfirm('second' as MetadataFreeImageUri));
  await act(async () => finishCheck.second!());
  await act(async () => finishCheck.first!());
  expect(onAccepted.mock.calls).toEqual([['second.jpg']]);
  expect(toast.success).toHaveBeenCalledTimes(1);
});
