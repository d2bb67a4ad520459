import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { MomentItem } from '@/model';
import { MomentActions } from './MomentActions';
import { MomentAuthor } from './MomentAuthor';
import { MomentImage } from './MomentImage';
import { MomentStatusLine } from './MomentStatusLine';
import { useUserInfo } from './userInfo';

interface MomentCardProps {
  moment: MomentItem;
  hasOptionsButton?: boolean;
  onPress?: (moment: MomentItem) => void;
  onCommentPress?: (moment: MomentItem) => void;
  onShowMomentOptions?: (moment: MomentItem) => void;
}

export const MomentCard = memo(function MomentCard({
  moment,
  hasOptionsButton = true,
  onPress,
  onCommentPress,
  onShowMomentOptions,
}: MomentCardProps) {
  const { name } = useUserInfo()(moment.userId);
  return (
    <View className="rounded-[20px] bg-surface">
      {onPress ? (
        // Placed behind the content, because a button must not contain other buttons.
        <Pressable
          role="button"
          aria-label={`${name} ${moment.content}`.trim()}
          style={StyleSheet.absoluteFill}
          onPress={() => onPress(moment)}
        />
      ) : null}
      <View pointerEvents="box-none" className="px-4 pb-1 pt-4">
        <MomentAuthor
          moment={moment}
          onShowOptions={hasOptionsButton ? () => onShowMomentOptions?.(moment) : undefined}
        />
        {moment.content ? (
          // On Android, texts would intercept the presses on the card.
          <View pointerEvents="none" className="mt-3">
            <Text className="text-[15px] leading-[22px] text-text">{moment.content}</Text>
          </View>
        ) : null}
        {/*
         * List rows are reused. The key resets the failed attempts to load the image of the
         * previous moment.
         */}
        {moment.image ? <MomentImage key={moment.id} moment={moment} /> : null}
        <MomentStatusLine moment={moment} />
        <MomentActions moment={moment} onComment={() => onCommentPress?.(moment)} />
      </View>
    </View>
  );
});
