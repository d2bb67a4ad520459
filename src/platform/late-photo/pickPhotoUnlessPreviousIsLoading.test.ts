/*
 * Runs the iOS picker against fake timers and a fake album check, to pin down when a second pick
 * is refused and which photo wins. `pickPhoto` starts a pick and moves the clock, and
 * `canPickAnother` probes whether the lock is free. The lock and the pick numbers live in the
 * imported module and carry over between tests, so a test must not leave a pick waiting.
 */
import {
  pickPhotoUnlessPreviousIsLoading,
  setPhotoDownloadIndicator,
} from './pickPhotoUnlessPreviousIsLoading.ios';

let mockIsAlbumOpen: () => Promise<boolean>;
jest.mock('expo', () => ({
  requireOptionalNativeModule: () => ({ isAlbumOpen: () => mockIsAlbumOpen() }),
}));

const indicator = { show: jest.fn(), hide: jest.fn() };

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  setPhotoDownloadIndicator(indicator);
});

/** Opens the album for the given time. Call `deliver` to simulate the arrival of the photo. */
async function pickPhoto({ openForMs }: { openForMs: number }) {
  let deliver = (_photo: string): void => undefined;
  // `pick` runs synchronously within this call, so `deliver` is already the promise's `resolve`
  // when it is returned below.
  const photo = pickPhotoUnlessPreviousIsLoading(
    () => new Promise<string>((resolve) => (deliver = resolve)),
  );
  // Set in time although the pick has started, because the first check comes after 500 ms.
  mockIsAlbumOpen = async () => openForMs > 0;
  await jest.advanceTimersByTimeAsync(openForMs);
  mockIsAlbumOpen = async () => false;
  return { photo, deliver };
}

async function canPickAnother(): Promise<boolean> {
  const photo = await pickPhotoUnlessPreviousIsLoading(async () => 'another');
  return photo === 'another';
}

it('shows the download of a late photo, and opens no album until it has arrived', async () => {
  const { photo, deliver } = await pickPhoto({ openForMs: 5000 });
  // The check at 5500 ms finds the album closed, and the photo then gets another 500 ms. So the
  // indicator is still hidden at 5400 ms and visible at 6100 ms.
  await jest.advanceTimersByTimeAsync(400);
  expect(indicator.show).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(700);
  expect(indicator.show).toHaveBeenCalledTimes(1);
  expect(await canPickAnother()).toBe(false);
  expect(indicator.hide).not.toHaveBeenCalled();
  deliver('sea.heic');
  expect(await photo).toBe('sea.heic');
  // Runs the pending promise callbacks, which hide the indicator and release the lock.
  await jest.advanceTimersByTimeAsync(0);
  expect(indicator.hide).toHaveBeenCalledTimes(1);
  expect(await canPickAnother()).toBe(true);
});

// A closed album at the first check releases the lock after 500 ms, without the indicator.
// Otherwise, the lock lasts 500 + 500 + 60,000 ms after the last check that found the album open,
// just under 61,100 ms.
it.each([
  ['the album never opened', 0, 600],
  ['the photo never arrived', 5000, 61_100],
])('allows another pick after a while if %s', async (_, openForMs, waitMs) => {
  await pickPhoto({ openForMs });
  await jest.advanceTimersByTimeAsync(waitMs);
  expect(indicator.hide).toHaveBeenCalledTimes(indicator.show.mock.calls.length);
  expect(await canPickAnother()).toBe(true);
});

it.each([
  ['drops', 'picked another one', 'another', undefined],
  ['keeps', 'closed the album without another one', undefined, 'sea.heic'],
])('%s a photo that arrives after the user has %s', async (_, _action, other, expected) => {
  const { photo, deliver } = await pickPhoto({ openForMs: 5000 });
  await jest.advanceTimersByTimeAsync(61_100);
  // Only a pick that returns a photo raises `lastPickWithPhoto`, so a cancelled second pick leaves
  // the earlier photo valid.
  expect(await pickPhotoUnlessPreviousIsLoading(async () => other)).toBe(other);
  deliver('sea.heic');
  expect(await photo).toBe(expected);
});

it('allows another pick if the native module fails', async () => {
  void pickPhotoUnlessPreviousIsLoading(() => new Promise(() => undefined));
  // The rejection counts as a closed album, which frees the lock although `pick` never settles.
  mockIsAlbumOpen = async () => {
    throw new Error('The app has no window');
  };
  await jest.advanceTimersByTimeAsync(600);
  expect(await canPickAnother()).toBe(true);
});
