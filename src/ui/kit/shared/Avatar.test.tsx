import { act, render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { checkLocalImage } from '@/core/media';
import { Avatar } from './Avatar';

jest.mock('@/core/media', () => ({
  checkLocalImage: jest.fn(),
  resolveImageUri: (reference: string) =>
    reference.startsWith('http') ? reference : `file:///documents/${reference}`,
}));
jest.mock('expo-image', () => ({ Image: jest.fn(() => null) }));

const drawnSources = () => screen.UNSAFE_queryAllByType(Image).map((image) => image.props.source);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it("checks a file once for several avatars, and all show the app's icon if it is missing", async () => {
  let reportExists = (_exists: boolean) => {};
  jest.mocked(checkLocalImage).mockReturnValue(new Promise((resolve) => (reportExists = resolve)));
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

  await act(async () => reportExists(false));
  expect(drawnSources()).toHaveLength(3);
  expect(drawnSources()).not.toContain('file:///documents/a.jpg');
});

it('tries an image again that has failed to load, and shows a placeholder meanwhile', () => {
  const { rerender } = render(<Avatar uri="https://example.com/late.png" name="Noa" />);
  act(() => jest.advanceTimersByTime(100));
  act(() => screen.UNSAFE_getByType(Image).props.onError());
  // While the image is broken, it is not rendered, because browsers would show an icon for it.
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
  // Without a name, the app's icon is shown.
  expect(drawnSources()).toHaveLength(1);
  expect(drawnSources()).not.toContain('https://example.com/gone.png');
});

it("shows the app's icon for an image of the app itself, whatever the platform's type is", () => {
  // In browsers, `require` of an image returns an object.
  const bundledImage = { uri: '/assets/icon.png', width: 8, height: 8 } as unknown as number;
  render(<Avatar uri={bundledImage} />);
  expect(drawnSources()).toHaveLength(1);
});
