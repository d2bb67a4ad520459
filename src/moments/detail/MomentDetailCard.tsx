import { Text, View } from 'react-native';
import type { MomentComment, MomentItem } from '@/model';
import { MomentActions, MomentAuthorRow, MomentStatusLine } from '../card';
import { CommentRow } from './CommentRow';
import { MomentDetailImage } from './MomentDetailImage';
import { LikerNames } from './LikerNames';

interface MomentDetailCardProps {
  moment: MomentItem;
  /**
   * Called when the user wants to write a comment. `comment` is the comment that the user is
   * replying to, if any.
   */
  onCommentPress: (moment: MomentItem, comment?: MomentComment) => void;
  onCommentLongPress: (moment: MomentItem, comment: MomentComment) => void;
  onShowMomentOptions: (moment: MomentItem) => void;
  disableProfileNavigation?: boolean;
}

export function MomentDetailCard({
  moment,
  onCommentPress,
  onCommentLongPress,
  onShowMomentOptions,
  disableProfileNavigation = false,
}: MomentDetailCardProps) {
  const comments = [...(moment.comments ?? [])].sort(
    (one, other) => one.createdAt - other.createdAt,
  );
  return (
    <View>
      <MomentAuthorRow
        moment={moment}
        isAvatarDisabled={disableProfileNavigation}
        onShowOptions={() => onShowMomentOptions(moment)}
      />
      {moment.content ? (
        <Text selectable className="mt-3 text-[16px] leading-6 text-text">
          {moment.content}
        </Text>
      ) : null}
      {moment.image ? <MomentDetailImage key={moment.id} moment={moment} /> : null}
      <MomentStatusLine moment={moment} />
      <View className="mt-1">
        <MomentActions moment={moment} onComment={() => onCommentPress(moment)} />
      </View>
      <LikerNames likes={moment.likes} />
      <View className="mt-2">
        {comments.map((comment) => (
          <CommentRow
            key={comment.id}
            comment={comment}
            onPress={() => onCommentPress(moment, comment)}
            onOpenOptions={() => onCommentLongPress(moment, comment)}
          />
        ))}
      </View>
    </View>
  );
}
