import { useRef, useState, type ReactElement } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { FIGMA_COLOR_TOKENS, rgbToHex, useTheme } from '@/ui/theme';
import { CommunityLikeIcon } from '../components';
import { LikeOrCommentCount, ACTION_BUTTON_CLASS } from './LikeOrCommentCount';
import {
  EMPTY_HEART_ANIMATION,
  FULL_HEART_ANIMATION,
  GROWING_HEART_ANIMATION,
  LIKE_ANIMATION_MS,
} from './likeAnimation';

interface LikeButtonProps {
  likeCount: number;
  liked: boolean;
  /** Must add the like, or remove it if `liked` is true. */
  onLike: () => void;
}

interface AnimatedHeartProps {
  emptyHeart: ReactElement;
  fullHeart: ReactElement;
}

const AnimatedHeart = ({ emptyHeart, fullHeart }: AnimatedHeartProps) => (
  <>
    <Animated.View style={EMPTY_HEART_ANIMATION}>{emptyHeart}</Animated.View>
    <Animated.View style={[StyleSheet.absoluteFill, FULL_HEART_ANIMATION]}>
      {fullHeart}
    </Animated.View>
    <Animated.View style={[StyleSheet.absoluteFill, GROWING_HEART_ANIMATION]}>
      {fullHeart}
    </Animated.View>
  </>
);

/**
 * During the animation, the button ignores presses, and the heart stays full even if the server
 * rejects the like.
 */
export function LikeButton({ likeCount, liked, onLike }: LikeButtonProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const isMotionReduced = useReducedMotion();
  const [isAnimating, setIsAnimating] = useState(false);
  const animationEndsAt = useRef(0);

  function handlePress(): void {
    // Do not check `isAnimating`, because a second press can come before the next render.
    if (performance.now() < animationEndsAt.current) return;
    if (!liked) {
      animationEndsAt.current = performance.now() + LIKE_ANIMATION_MS;
      setIsAnimating(true);
      setTimeout(() => setIsAnimating(false), LIKE_ANIMATION_MS);
    }
    onLike();
  }

  const emptyHeart = (
    <CommunityLikeIcon color={FIGMA_COLOR_TOKENS[colorScheme].primeContrastDark80} />
  );
  const fullHeart = <CommunityLikeIcon active color={rgbToHex(colors.primary)} />;
  const restingHeart = liked || isAnimating ? fullHeart : emptyHeart;
  return (
    <Pressable
      role="button"
      accessibilityLabel={`${t('点赞')} ${likeCount}`}
      // Phones ignore `aria-pressed`, so also set `accessibilityState`.
      aria-pressed={liked}
      accessibilityState={{ selected: liked }}
      className={ACTION_BUTTON_CLASS}
      onPress={handlePress}
    >
      <View pointerEvents="none">
        {isAnimating && !isMotionReduced ? (
          <AnimatedHeart emptyHeart={emptyHeart} fullHeart={fullHeart} />
        ) : (
          restingHeart
        )}
      </View>
      <LikeOrCommentCount count={likeCount} />
    </Pressable>
  );
}
