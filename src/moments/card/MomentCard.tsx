import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { MomentItem } from '@/model';
import { MomentActions } from './MomentActions';
import { MomentAuthorRow } from './MomentAuthorRow';
import { MomentImage } from './MomentImage';
import { MomentStatusLine } from './MomentStatusLine';
import { useMomentUserLookup } from './useMomentUserLookup';

interface MomentCardProps {
  moment: MomentItem;
  onPress?: (moment: MomentItem) => void;
  onCommentPress?: (moment: MomentItem) => void;
  /** If omitted, there is no options button. */
  onShowMomentOptions?: (moment: MomentItem) => void;
}

/**
 * Returns the type of a card in a list. Separates moments with an image from those without, because
 * the list reuses rows only for items of the same type.
 */
export const getMomentCardType = ({ image }: MomentItem): string => (image ? 'picture' : 'text');

export const MomentCard = memo(function MomentCard({
  moment,
  onPress,
  onCommentPress,
  onShowMomentOptions,
}: MomentCardProps) {
  const { name } = useMomentUserLookup()(moment.userId);
  return (
    <View className="rounded-[20px] bg-surface">
      {onPress ? (
        // This press target lies behind the content, because a button must not contain other
        // buttons.
        <Pressable
          role="button"
          aria-label={`${name} ${moment.content}`.trim()}
          style={StyleSheet.absoluteFill}
          onPress={() => onPress(moment)}
        />
      ) : null}
      <View pointerEvents="box-none" className="px-4 pb-1 pt-4">
        <MomentAuthorRow
          moment={moment}
          onShowOptions={onShowMomentOptions ? () => onShowMomentOptions(moment) : undefined}
        />
        {moment.content ? (
          // Let presses on the text pass through to the card. On Android, the text would otherwise
          // intercept them.
          <View pointerEvents="none" className="mt-3">
            <Text className="text-[15px] leading-[22px] text-text">{moment.content}</Text>
          </View>
        ) : null}
        {/*
         * The list reuses its rows for other moments. The key resets the state of the image,
         * including failed attempts to load it.
         */}
        {moment.image ? <MomentImage key={moment.id} moment={moment} /> : null}
        <MomentStatusLine moment={moment} />
        <MomentActions moment={moment} onComment={() => onCommentPress?.(moment)} />
      </View>
    </View>
  );
});
