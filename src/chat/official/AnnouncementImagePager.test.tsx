import { fireEvent, render, screen } from '@testing-library/react-native';
import { FlatList } from 'react-native';
import { AnnouncementImagePager } from './AnnouncementImagePager';

test('keeps the same image in view when the width changes', () => {
  const scroll = jest.spyOn(FlatList.prototype, 'scrollToOffset').mockImplementation(() => {});
  const onIndexChange = jest.fn();
  const { UNSAFE_getByType: getByType } = render(
    <AnnouncementImagePager urls={['a', 'b', 'c']} onIndexChange={onIndexChange} />,
  );
  const setWidth = (width: number) =>
    fireEvent(screen.root, 'layout', { nativeEvent: { layout: { width } } });
  setWidth(316);
  fireEvent.scroll(getByType(FlatList), { nativeEvent: { contentOffset: { x: 300 } } });
  expect(onIndexChange).toHaveBeenLastCalledWith(1);
  setWidth(616);
  expect(scroll).toHaveBeenLastCalledWith({ offset: 600, animated: false });
});
