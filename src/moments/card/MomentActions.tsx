import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { getUserId } from '@/core/profile';
import type { MomentItem } from '@/model';
import { MomentComment, MomentLike } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { toggleLike } from './toggleLike';

const LIKE_ANIMATION_TIMING = { duration: 125, easing: Easing.out(Easing.quad) };

/**
 * Animates the heart when the user likes a post, but not when the list reuses the row for another
 * post.
 */
function useLikeAnimation(id: string, isLiked: boolean) {
  const scale = useSharedValue(1);
  const latest = useRef({ id, isLiked });
  useEffect(() => {
    const previous = latest.current;
    latest.current = { id, isLiked };
    const isNewLike = isLiked && !previous.isLiked && id === previous.id;
    if (isNewLike) {
      scale.value = withSequence(
        withTiming(1.18, LIKE_ANIMATION_TIMING),
        withTiming(1, LIKE_ANIMATION_TIMING),
      );
    }
  }, [id, isLiked, scale]);
  return useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
}

const BUTTON_CLASS = 'min-h-11 flex-1 flex-row items-center justify-start gap-1.5';
const COUNT_CLASS = 'text-[14px] leading-5';

/** The buttons to comment on a moment (a post in the feed) and to like it, with their counts. */
export function MomentActions({
  moment,
  onComment,
}: {
  moment: MomentItem;
  onComment: () => void;
}) {
  const { t } = useTranslation();
  const { likes, comments = [] } = moment;
  const isLiked = likes.includes(getUserId() ?? '');
  const heartStyle = useLikeAnimation(moment.id, isLiked);
  return (
    <View pointerEvents="box-none" className="w-1/3 min-w-[132px] flex-row">
      <Button
        accessibilityLabel={`${t('评论')} ${comments.length}`}
        className={BUTTON_CLASS}
        onPress={onComment}
      >
        <MomentComment width={18} height={16} />
        <Text className={`${COUNT_CLASS} text-text/70`}>{comments.length}</Text>
      </Button>
      <Button
        accessibilityLabel={`${t('点赞')} ${likes.length}`}
        aria-pressed={isLiked}
        className={BUTTON_CLASS}
        onPress={() => toggleLike(moment)}
      >
        <Animated.View style={heartStyle}>
          {isLiked ? (
            <MomentLike width={18} height={16} stroke="none" />
          ) : (
            <MomentLike width={18} height={16} fill="none" />
          )}
        </Animated.View>
        <Text className={`${COUNT_CLASS} ${isLiked ? 'text-primary' : 'text-text/70'}`}>
          {likes.length}
        </Text>
      </Button>
    </View>
  );
}
