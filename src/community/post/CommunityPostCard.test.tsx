import { act, fireEvent, render, screen } from '@testing-library/react-native';
import '@/core/i18n';
import { ThemeProvider } from '@/ui/theme';
import type { CommunityPost } from '../api';
import { CommunityPostCard, type CommunityPostCardProps } from './CommunityPostCard';
import { splitCommunityMention } from './splitCommunityMention';

const post: CommunityPost = {
  id: 'post',
  communityId: 'noa',
  author: { id: 'hazel', name: 'Hazel', kind: 'npc' },
  content: 'Was it you, @Noa?',
  image: null,
  createdAt: 0,
  likeCount: 0,
  commentCount: 2,
  displayCommentCount: 17,
  liked: false,
  favorited: false,
  comments: [],
};

const handlers = {
  onPress: jest.fn(),
  onLike: jest.fn(),
  onComment: jest.fn(),
  onFavorite: jest.fn(),
};

const createCard = (props: Partial<CommunityPostCardProps> = {}) => (
  <ThemeProvider>
    <CommunityPostCard post={post} {...handlers} {...props} />
  </ThemeProvider>
);

const advanceTime = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test.each([
  ['nobody here', 'Noa', ['nobody here']],
  ['@Noa', 'Noa', ['@Noa']],
  ['@Noah and @Noa', 'Noa', ['@Noa', 'h and @Noa']],
  ['hi @Noa', '', ['hi @Noa']],
])('finds the mention in "%s" if the role is called "%s"', (content, name, values) => {
  expect(splitCommunityMention(content, name).map(({ value }) => value)).toEqual(values);
});

test('two quick presses open a card once', () => {
  render(createCard());
  press(/^Hazel /);
  press(/^Hazel /);
  advanceTime(40);
  expect(handlers.onPress).toHaveBeenCalledTimes(1);
});

test('ignores a second press during the like animation, but removes a like immediately', () => {
  const { rerender } = render(createCard());
  // The first two presses arrive before the button renders again.
  act(() => {
    press(/0$/);
    press(/0$/);
  });
  press(/0$/);
  expect(handlers.onLike).toHaveBeenCalledTimes(1);

  rerender(createCard({ post: { ...post, liked: true, likeCount: 1 } }));
  advanceTime(500);
  press(/1$/);
  press(/1$/);
  expect(handlers.onLike).toHaveBeenCalledTimes(3);
  expect(handlers.onPress).not.toHaveBeenCalled();
});
