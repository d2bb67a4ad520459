import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { FlatList, ScrollView } from 'react-native';
import type { CommunityPost } from '../api';
import { PostList } from './PostList';

jest.mock('expo-router', () => ({ useFocusEffect: jest.fn(), router: {} }));
jest.mock('../post', () => ({ CommunityPostCard: () => null }));

const POST_HEIGHT = 300;
const SPINNER_HEIGHT = 52;

/** Reports the heights of the list and its content to the list, as a device does after rendering. */
function layOut(): void {
  const footer = screen.UNSAFE_getByType(FlatList).props.ListFooterComponent as ReactElement<{
    style?: { height?: number };
  }> | null;
  const footerHeight = footer ? (footer.props.style?.height ?? SPINNER_HEIGHT) : 0;
  const scrollView = screen.UNSAFE_getByType(ScrollView);
  fireEvent(scrollView, 'layout', {
    nativeEvent: { layout: { x: 0, y: 0, width: 300, height: 600 } },
  });
  fireEvent(scrollView, 'contentSizeChange', 300, POST_HEIGHT + footerHeight);
}

test('a page that fails to load is not requested again while the user does nothing', () => {
  const loadMorePosts = jest.fn(async () => undefined);
  const createList = (isLoadingMore: boolean) => (
    <PostList
      posts={[{ id: '1', author: { kind: 'npc' } } as CommunityPost]}
      paging={{ hasMorePosts: true, isLoadingMore, loadMorePosts }}
      toggleLike={jest.fn()}
      toggleFavorite={jest.fn()}
    />
  );
  render(createList(false));
  layOut();
  expect(loadMorePosts).toHaveBeenCalledTimes(1);
  for (const isLoadingMore of [true, false]) {
    screen.rerender(createList(isLoadingMore));
    layOut();
  }
  expect(loadMorePosts).toHaveBeenCalledTimes(1);
});
