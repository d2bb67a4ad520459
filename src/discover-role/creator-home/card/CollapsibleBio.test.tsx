import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import '@/core/i18n';
import { CollapsibleBio } from './CollapsibleBio';

/** Reports a new height of the whole text. */
function layOutText(height: number) {
  const [wholeText] = screen.UNSAFE_root.findAll(
    ({ type, props }: ReactTestInstance) => type === ('View' as never) && !!props.onLayout,
  );
  fireEvent(wholeText!, 'layout', { nativeEvent: { layout: { height } } });
}

test('an expanded text that fits after a change of the width needs no button', () => {
  render(<CollapsibleBio bio="I write" />);
  layOutText(110);
  fireEvent.press(screen.getByText('Show more'));
  expect(screen.getByText('Show less')).toBeTruthy();
  layOutText(22);
  expect(screen.queryByText('Show less')).toBeNull();
});
