/*
 * Tests when the card shortens, expands and scrolls its texts. Nothing is really laid out here, so
 * `open` renders the card and `measure` then passes heights to its `onLayout` handlers. Before
 * that, the card has neither toggle nor scroll view.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { ScrollView, Text } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import RoleProfileCard, { type RoleProfileCardProps } from './RoleProfileCard';

const PROFILE = { name: 'Noa', creatorName: 'Moon', intro: 'A long story' };

const layout = (height: number) => ({ nativeEvent: { layout: { height } } });

/** Reports a height for each measured part, in the order in which the card renders the parts. */
function measure(...heights: number[]) {
  // Matches host views only, because the `View` component around each one has the same `onLayout`.
  // The order is header, whole text, shortened text, footer.
  const parts = screen.UNSAFE_root.findAll(
    ({ type, props }: ReactTestInstance) => type === ('View' as never) && !!props.onLayout,
  );
  expect(parts).toHaveLength(heights.length);
  parts.forEach((part, index) => act(() => part.props.onLayout(layout(heights[index]!))));
}

function open(props: Partial<RoleProfileCardProps> = {}) {
  const onHeightChange = jest.fn();
  render(<RoleProfileCard profile={PROFILE} onHeightChange={onHeightChange} {...props} />);
  return onHeightChange;
}

const toggle = (name: string) => screen.queryByRole('button', { name });

// Header and padding take 20 + 100 + 16 = 136. A text of 260 stays whole: 136 + 260 = 396. One of
// 261 is shortened, and the toggle adds 52 to both heights: 136 + 261 + 52 = 449 and 136 + 241 +
// 52 = 429.
it.each([
  [260, { full: 396, collapsed: 396 }, false],
  [261, { full: 449, collapsed: 429 }, true],
])('a text with a height of %d points, or 241 when shortened', (whole, heights, hasToggle) => {
  const onHeightChange = open();
  measure(100, whole, 241);
  expect(onHeightChange).toHaveBeenCalledTimes(1);
  expect(onHeightChange).toHaveBeenCalledWith(heights);
  expect(!!toggle('Show more')).toBe(hasToggle);
});

it('expands when pressed, unless the parent controls it', () => {
  open();
  measure(100, 900, 221);
  fireEvent.press(toggle('Show more')!);
  expect(toggle('Show less')).toBeTruthy();
  screen.unmount();

  const onExpandedChange = jest.fn();
  // With `expandable` false, a press only reports the wish to expand, so the label stays.
  open({ expandable: false, onExpandedChange });
  measure(100, 900, 221);
  fireEvent.press(toggle('Show more')!);
  expect(onExpandedChange).toHaveBeenCalledWith(true);
  expect(toggle('Show less')).toBeNull();
});

it('the creator is a button only if there is a handler', () => {
  open();
  expect(screen.queryByRole('button', { name: /Moon/ })).toBeNull();
  screen.unmount();
  const onCreatorPress = jest.fn();
  open({ onCreatorPress });
  fireEvent.press(screen.getByRole('button', { name: /Moon/ }));
  expect(onCreatorPress).toHaveBeenCalled();
});

it('on a small screen, the texts scroll and the footer stays visible', () => {
  open({ maxHeight: 240, footer: <Text>Chat</Text> });
  expect(screen.UNSAFE_queryByType(ScrollView)).toBeNull();
  // The collapsed card needs 136 + 68 for the footer with its gap + 53 + 52 = 309, more than 240,
  // so header and texts scroll together.
  measure(100, 900, 53, 56);
  const scrolling = within(screen.UNSAFE_getByType(ScrollView) as never);
  expect(scrolling.getByText('Noa')).toBeTruthy();
  expect(scrolling.queryByText('Chat')).toBeNull();
  expect(screen.getByText('Chat')).toBeTruthy();
});
