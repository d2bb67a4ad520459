import { act, render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { checkLocalImage } from '@/core/media';
import { Avatar } from './Avatar';

jest.mock('@/core/media', () => ({
  checkLocalImage: jest.fn(),
  getLocalFilePrefix: (reference: string) =>
    reference.startsWith('http') ? reference : `file:///documents/${reference}`,
}));
jest.mock('expo-image', () => ({ Image: jest.fn(() => null) }));

const drawnSources = () => screen.UNSAFE_queryAllByType(Image).map((image) => image.props.source);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('looks once for a file that several avatars show, and falls back together', async () => {
  let answer = (_exists: boolean) => {};
  jest.mocked(checkLocalImage).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  render(
    <>
      <Avatar uri="a.jpg" />
      <Avatar uri="a.jpg" />
      <Avatar uri="a.jpg" />
    </>,
  );
  expect(checkLocalImage).toHaveBeenCalledTimes(1);

  act(() => jest.advanceTimersByTime(100));
  expect(drawnSources()).toEqual(Array(3).fill('file:///documents/a.jpg'));

  await act(async () => answer(false));
  expect(drawnSources()).toHaveLength(3);
  expect(drawnSources()).not.toContain('file:///documents/a.jpg');
});

it('tries a picture that did not load again, and keeps a disc in its place', () => {
  const { rerender } = render(<Avatar uri="https://example.com/late.png" name="Noa" />);
  act(() => jest.advanceTimersByTime(100));
  act(() => screen.UNSAFE_getByType(Image).props.onError());
  // Browsers would draw their sign for a broken picture.
  expect(drawnSources()).toEqual([]);
  expect(screen.getByText('N', { includeHiddenElements: true })).toBeTruthy();

  act(() => jest.advanceTimersByTime(5000));
  act(() => screen.UNSAFE_getByType(Image).props.onLoad());
  expect(drawnSources()).toEqual(['https://example.com/late.png']);
  expect(screen.queryByText('N', { includeHiddenElements: true })).toBeNull();

  rerender(<Avatar uri="https://example.com/gone.png" />);
  for (const wait of [100, 5000]) {
    act(() => jest.advanceTimersByTime(wait));
    act(() => screen.UNSAFE_getByType(Image).props.onError());
  }
  // Without a name there is nothing but the app's icon.
  expect(drawnSources()).toHaveLength(1);
  expect(drawnSources()).not.toContain('https://example.com/gone.png');
});

it("shows the app's icon for a picture of the bundle, however the platform names it", () => {
  // What `require` gives in the browser.
  const picture = { uri: '/assets/icon.png', width: 8, height: 8 } as unknown as number;
  render(<Avatar uri={picture} />);
  expect(drawnSources()).toHaveLength(1);
});
