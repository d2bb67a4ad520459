import { Pressable, Text, View } from 'react-native';
import type { MomentComment } from '@/model';
import { Avatar, useMenuGestures } from '@/ui/kit';
import { useMomentUserLookup, useTimeAgo } from '../card';

interface CommentRowProps {
  comment: MomentComment;
  onPress: () => void;
  /** Called on a long press or a right click. */
  onOpenOptions: () => void;
}

export function CommentRow({ comment, onPress, onOpenOptions }: CommentRowProps) {
  const { name, avatar } = useMomentUserLookup()(comment.userId);
  const timeAgo = useTimeAgo(comment.createdAt);
  const menuGestures = useMenuGestures(onOpenOptions);
  return (
    <Pressable
      accessibilityRole="button"
      className="min-h-11 flex-row gap-3 rounded-xl py-2.5 active:opacity-70"
      onPress={onPress}
      {...menuGestures}
    >
      <Avatar uri={avatar} size={38} name={name} />
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1">
          <Text numberOfLines={1} className="shrink text-[15px] font-medium leading-5 text-text">
            {name}
          </Text>
          <Text className="text-[12px] leading-5 text-text/70">{`· ${timeAgo}`}</Text>
        </View>
        <Text className="mt-0.5 text-[15px] leading-[21px] text-text">{comment.content}</Text>
      </View>
    </Pressable>
  );
}
