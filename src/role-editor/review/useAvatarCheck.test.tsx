import { act, renderHook } from '@testing-library/react-native';
import { logger } from '@/core/diagnostics';
import '@/core/i18n';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import type { MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useAvatarCheck } from './useAvatarCheck';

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
  const { result } = renderHook(() => useAvatarCheck(onAccepted));
  act(() => result.current.startAvatarCheck('first' as MetadataFreeImageUri));
  act(() => result.current.startAvatarCheck('second' as MetadataFreeImageUri));
  await act(async () => finishCheck.second!());
  await act(async () => finishCheck.first!());
  expect(onAccepted.mock.calls).toEqual([['second.jpg']]);
  expect(toast.success).toHaveBeenCalledTimes(1);
});

const checkedImage = (success: boolean) => ({ success, imageUrl: 'new.jpg' }) as ImageCheckResult;

test.each([
  ['accepted', async () => checkedImage(true), true],
  ['refused', async () => checkedImage(false), false],
  ['lost', () => Promise.reject(new Error('offline')), false],
])('the result of a check tells whether the avatar is accepted: %s', async (_, check, expected) => {
  jest.spyOn(logger, 'warning').mockImplementation();
  jest.mocked(checkImage).mockImplementation(check);
  const { result } = renderHook(() => useAvatarCheck(jest.fn()));
  act(() => result.current.startAvatarCheck('new' as MetadataFreeImageUri));
  await expect(result.current.getRunningAvatarCheck()).resolves.toBe(expected);
  expect(result.current.getRunningAvatarCheck()).toBeUndefined();
});
