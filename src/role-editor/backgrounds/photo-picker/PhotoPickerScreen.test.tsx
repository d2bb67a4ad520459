/*
 * Tests the photo picker inside a real router, because closing the screen and going back are part
 * of its behaviour. Each test puts photos into `pickedPhotosAtom`, pushes the picker above an
 * index page, and presses buttons by their accessible names. The results are read from the title,
 * the path and the arguments of `onSave`. The pager and the crop editor are replaced by simple
 * mocks.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import '@/core/i18n';
import { atomStore, pickedPhotosAtom, SyncStorage } from '@/core/state';
import type { MetadataFreeImageUri } from '@/platform/images';
import { PhotoCropEditor } from '../../crop/PhotoCropEditor';
import { PhotoPickerScreen } from './PhotoPickerScreen';

// `PhotoPager` needs `useReducedMotion`, which is missing in the mock of `react-native-reanimated`
// from the router's testing library.
jest.mock('./PhotoPager', () => ({ PhotoPager: () => null }));
// Jest moves `jest.mock` above the imports, so its factory cannot use `Text`. The mock is
// therefore empty here and gets its implementation below.
jest.mock('../../crop/PhotoCropEditor', () => ({ PhotoCropEditor: jest.fn() }));
jest
  .mocked(PhotoCropEditor)
  .mockImplementation(({ uri, onConfirm }) => (
    <Text onPress={() => onConfirm(`cropped ${uri}` as MetadataFreeImageUri)}>crop editor</Text>
  ));

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations. `resetAllMocks` would also remove the
  // fake crop editor.
  jest.clearAllMocks();
  // Store an access token, because `useLeaveGuard` only works for signed-in users.
  SyncStorage.setItem('accessToken', 'token');
});

const onSave = jest.fn();

function open(uris: string[]) {
  // An empty list is stored as null, which stands for opening the screen without any input.
  atomStore.set(pickedPhotosAtom, uris.length > 0 ? { uris, onSave } : null);
  const { getPathname } = renderRouter({
    index: () => <Text>backgrounds</Text>,
    picker: PhotoPickerScreen,
  });
  // The picker is pushed above the index page, so closing it leads back to "/".
  act(() => router.push('/picker'));
  return getPathname;
}

/**
 * A string name must match completely, so "2/3" finds the thumbnail and not "Remove 2/3".
 */
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('a cropped photo keeps its position, even if the same photo was picked twice', () => {
  const getPathname = open(['a', 'a', 'b']);
  press('2/3');
  press('Crop');
  fireEvent.press(screen.getByText('crop editor'));
  expect(screen.getByRole('heading', { name: '2/3' })).toBeOnTheScreen();
  press('Save');
  // Only index 1 changes. The ids `a-0` and `a-1` keep the two equal photos apart.
  expect(onSave).toHaveBeenCalledWith(['a', 'cropped a', 'b']);
  expect(getPathname()).toBe('/');
});

test('going back from the crop editor returns to the photos', () => {
  const getPathname = open(['a', 'b']);
  press('Crop');
  // Only the crop editor may close here, so the path stays "/picker". The second step back leaves
  // the screen.
  act(() => router.back());
  expect(screen.queryByText('crop editor')).toBeNull();
  expect(getPathname()).toBe('/picker');
  press('Back');
  expect(getPathname()).toBe('/');
  expect(onSave).not.toHaveBeenCalled();
});

test('removing another photo does not change which photo is visible', () => {
  open(['a', 'b', 'c']);
  press('2/3');
  // Removing index 0 moves the current index from 1 to 0, which is still photo "b", so the crop
  // below must apply to "b".
  press('Remove 1/3');
  press('Crop');
  fireEvent.press(screen.getByText('crop editor'));
  press('Save');
  expect(onSave).toHaveBeenCalledWith(['cropped b', 'c']);
});

test('the screen closes when the last photo is removed', () => {
  const getPathname = open(['a', 'b']);
  press('2/2');
  press('Remove 2/2');
  // The current index 1 is past the end after the removal and is lowered to 0.
  expect(screen.getByRole('heading', { name: '1/1' })).toBeOnTheScreen();
  press('Remove 1/1');
  expect(getPathname()).toBe('/');
  expect(onSave).not.toHaveBeenCalled();
});

test('the screen closes if it is opened without photos, or with the photos of a closed screen', () => {
  expect(open([])()).toBe('/');
  // Removes the first router before `open` renders another one.
  screen.unmount();
  const getPathname = open(['a']);
  press('Save');
  // The atom is not set again before this push, so the photos that were just saved must not appear
  // a second time.
  act(() => router.push('/picker'));
  expect(getPathname()).toBe('/');
});
