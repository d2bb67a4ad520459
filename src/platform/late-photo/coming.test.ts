import { followChoice, isPhotoComing, onPhotoComing } from './coming.ios';

let mockIsOpen = false;
jest.mock('expo', () => ({
  requireOptionalNativeModule: () => ({ isAlbumOpen: () => mockIsOpen }),
}));

const hide = jest.fn();
const show = jest.fn(() => hide);

/** What the user does in the album, whose answer comes when the test says so. */
function choose({ openFor }: { openFor: number }): (photo?: string) => Promise<unknown> {
  let answer = (_photo?: string): void => undefined;
  const choice = followChoice(new Promise((resolve) => (answer = resolve)));
  mockIsOpen = openFor > 0;
  jest.advanceTimersByTime(openFor);
  mockIsOpen = false;
  return (photo) => {
    answer(photo);
    return choice;
  };
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  onPhotoComing(show);
});

it('shows only a photo that is late, and keeps the next press from choosing another one', async () => {
  const answer = choose({ openFor: 5000 });
  expect(isPhotoComing()).toBe(true);
  jest.advanceTimersByTime(400);
  expect(show).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1000);
  expect(show).toHaveBeenCalledTimes(1);
  expect(hide).not.toHaveBeenCalled();
  expect(await answer('sea.heic')).toBe('sea.heic');
  expect(hide).toHaveBeenCalledTimes(1);
  expect(isPhotoComing()).toBe(false);
});

it('never blocks the album for an answer that does not come', () => {
  void choose({ openFor: 0 });
  expect(isPhotoComing()).toBe(false);
  void choose({ openFor: 5000 });
  jest.advanceTimersByTime(60_000);
  expect(isPhotoComing()).toBe(false);
  expect(jest.getTimerCount()).toBe(0);
});
