import { Text, View } from 'react-native';
import { ListPlaceholder, type ListPlaceholderProps } from '@/ui/kit';

interface PostsPlaceholderProps extends Omit<ListPlaceholderProps, 'empty'> {
  /** The text that is shown if there are no posts. */
  note: string;
}

/**
 * Shown instead of the posts: a spinner, an error with a retry button, or a text that says that
 * there are no posts.
 */
export const PostsPlaceholder = ({ note, ...listState }: PostsPlaceholderProps) => (
  <View className="min-h-72 flex-1 justify-center px-8">
    <ListPlaceholder
      {...listState}
      empty={<Text className="text-center text-[15px] leading-[22px] text-text/70">{note}</Text>}
    />
  </View>
);
