import { chooseOnce, onPhotoComing } from './coming.ios';

let mockIsOpen = false;
jest.mock('expo', () => ({
  requireOptionalNativeModule: () => ({ isAlbumOpen: async () => mockIsOpen }),
}));

const hide = jest.fn();
const show = jest.fn(() => hide);

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  onPhotoComing(show);
});

/** Gives what answers for the album, which was open for a while. */
async function choose({ openFor }: { openFor: number }) {
  let answer = (_photo: string): void => undefined;
  const choice = chooseOnce(() => new Promise<string>((resolve) => (answer = resolve)));
  mockIsOpen = openFor > 0;
  await jest.advanceTimersByTimeAsync(openFor);
  mockIsOpen = false;
  return { choice, answer };
}

const canChoose = async () => (await chooseOnce(async () => 'another')) === 'another';

it('shows only a photo that is late, and opens no album until it is there', async () => {
  const { choice, answer } = await choose({ openFor: 5000 });
  await jest.advanceTimersByTimeAsync(400);
  expect(show).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(700);
  expect(show).toHaveBeenCalledTimes(1);
  expect(await canChoose()).toBe(false);
  expect(hide).not.toHaveBeenCalled();
  answer('sea.heic');
  expect(await choice).toBe('sea.heic');
  await jest.advanceTimersByTimeAsync(0);
  expect(hide).toHaveBeenCalledTimes(1);
  expect(await canChoose()).toBe(true);
});

it.each([
  ['never opened', 0, 600],
  ['lost the choice', 5000, 61_100],
])('waits for no album that %s', async (_, openFor, soon) => {
  await choose({ openFor });
  await jest.advanceTimersByTimeAsync(soon);
  expect(hide).toHaveBeenCalledTimes(show.mock.calls.length);
  expect(await canChoose()).toBe(true);
});
