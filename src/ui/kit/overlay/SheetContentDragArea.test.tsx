import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { SheetContentDragArea } from './SheetContentDragArea';

/** A touch on a scroll view that is 100 points high. */
const touchScrollView = (scrollHeight: number) => ({
  target: { tagName: 'RN:RCTScrollView', scrollHeight, clientHeight: 100 },
});

test.each(['touchEnd', 'touchCancel'])(
  'while the finger is on a list that scrolls, it does not drag the sheet, until %s',
  (endEvent) => {
    const createDragGesture = jest.fn((isEnabled: boolean) => Gesture.Pan().enabled(isEnabled));
    render(
      <SheetContentDragArea canDrag createDragGesture={createDragGesture}>
        <Text>content</Text>
      </SheetContentDragArea>,
    );
    const content = screen.getByText('content');
    const canDrag = () => createDragGesture.mock.lastCall?.[0];
    fireEvent(content, 'touchStart', touchScrollView(100));
    expect(canDrag()).toBe(true);
    fireEvent(content, 'touchStart', touchScrollView(300));
    expect(canDrag()).toBe(false);
    fireEvent(content, endEvent, touchScrollView(300));
    expect(canDrag()).toBe(true);
  },
);
