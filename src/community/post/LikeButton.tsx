import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { FIGMA_COLOR_TOKENS, rgbToHex, useTheme } from '@/ui/theme';
import { CommunityLikeIcon } from '../chrome';
import { ActionCount, ACTION_CLASS } from './ActionCount';
import { BLOOM, FILL, LIKE_MS, OUTLINE } from './likeMotion';

interface LikeButtonProps {
  likeCount: number;
  liked: boolean;
  onLike: () => void;
}

/**
 * The like button with its animation. During the animation, it ignores presses and changes.
 * Afterwards it shows the current state, for example if the server has rejected the like.
 */
export function LikeButton({ likeCount, liked, onLike }: LikeButtonProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const isStill = useReducedMotion();
  const [isPlaying, setIsPlaying] = useState(false);
  const end = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(end.current), []);

  function press(): void {
    if (end.current) return;
    if (!liked) {
      setIsPlaying(true);
      end.current = setTimeout(() => {
        end.current = undefined;
        setIsPlaying(false);
      }, LIKE_MS);
    }
    onLike();
  }

  const empty = <CommunityLikeIcon color={FIGMA_COLOR_TOKENS[colorScheme].primeContrastDark80} />;
  const full = <CommunityLikeIcon active color={rgbToHex(colors.primary)} />;
  const isMoving = isPlaying && !isStill;
  return (
    <Pressable
      role="button"
      accessibilityLabel={`${t('点赞')} ${likeCount}`}
      aria-pressed={liked}
      accessibilityState={{ selected: liked }}
      className={ACTION_CLASS}
      onPress={press}
    >
      <View pointerEvents="none">
        {isMoving ? (
          <>
            <Animated.View style={OUTLINE}>{empty}</Animated.View>
            <Animated.View style={[StyleSheet.absoluteFill, FILL]}>{full}</Animated.View>
            <Animated.View style={[StyleSheet.absoluteFill, BLOOM]}>{full}</Animated.View>
          </>
        ) : liked || isPlaying ? (
          full
        ) : (
          empty
        )}
      </View>
      <ActionCount count={likeCount} />
    </Pressable>
  );
}
