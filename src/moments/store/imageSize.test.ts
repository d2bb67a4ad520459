import { atomStore, momentsAtom } from '@/core/state';
import type { MomentItem } from '@/model';
import { files } from '@/platform/files';
import { addMissingImageSize, getImageSize, getMomentImageUri } from '.';

jest.mock('expo-router', () => ({ router: {} }));

const ADDRESS = 'https://pictures.test/snow.jpg';

test.each([
  ['on the server', ADDRESS, { width: 1600.4, height: 1200 }, { width: 1600, height: 1200 }],
  ['without a size', ADDRESS, { width: 0, height: 0 }, undefined],
  ['on this device', 'snow.jpg', { width: 4, height: 3 }, undefined],
])('an image %s keeps its URI when its size is added', (_, image, size, known) => {
  atomStore.set(momentsAtom, [{ id: 'm', image } as MomentItem]);
  const getMoment = () => atomStore.get(momentsAtom)[0]!;
  const before = getMomentImageUri(image);
  for (let load = 0; load < 2; load += 1) addMissingImageSize(getMoment(), size);
  expect(getImageSize(getMoment().image)).toEqual(known);
  expect(getMomentImageUri(getMoment().image)).toBe(before);
});

test('in browsers, an image keeps the path of its file in the URI', () => {
  const address = 'blob:https://app.test/1#file:///documents/snow.jpg';
  jest.spyOn(files, 'toLoadableUri').mockReturnValue(address);
  expect(getMomentImageUri('snow.jpg')).toBe(address);
});
