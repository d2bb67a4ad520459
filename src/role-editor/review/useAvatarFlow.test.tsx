import { act, renderHook } from '@testing-library/react-native';
import '@/core/i18n';
import { checkImage, type CheckedImage } from '@/core/uploads';
import type { DrawnPicture } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useAvatarFlow } from './useAvatarFlow';

jest.mock('@/core/uploads', () => ({ checkImage: jest.fn() }));

test('of two new avatars, the one that was picked last is used, whichever check ends first', async () => {
  const accept: Record<string, () => void> = {};
  jest.mocked(checkImage).mockImplementation(
    (uri) =>
      new Promise((resolve) => {
        accept[uri] = () => resolve({ success: true, imageUrl: `${uri}.jpg` } as CheckedImage);
      }),
  );
  const onAccepted = jest.fn();
  const { result } = renderHook(() => useAvatarFlow(onAccepted));
  act(() => result.current.cropModal.onConfirm('first' as DrawnPicture));
  act(() => result.current.cropModal.onConfirm('second' as DrawnPicture));
  await act(async () => accept.second!());
  await act(async () => accept.first!());
  expect(onAccepted.mock.calls).toEqual([['second.jpg']]);
  expect(toast.success).toHaveBeenCalledTimes(1);
});
