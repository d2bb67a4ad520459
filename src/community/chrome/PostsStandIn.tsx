import { Text, View } from 'react-native';
import { ListStandIn, type ListStandInProps } from '@/ui/kit';

interface PostsStandInProps extends Omit<ListStandInProps, 'empty'> {
  /** Why there are none. */
  note: string;
}

/** Where posts would stand: that they are on their way, that they could not be read, or a note. */
export const PostsStandIn = ({ note, ...reading }: PostsStandInProps) => (
  <View className="min-h-72 flex-1 justify-center px-8">
    <ListStandIn
      {...reading}
      empty={<Text className="text-center text-[15px] leading-[22px] text-text/70">{note}</Text>}
    />
  </View>
);
