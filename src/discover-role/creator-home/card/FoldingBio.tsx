import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { Button, PINK_TEXT_CLASS } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';

const FOLDED_LINES = 2;
/** The height of two lines with the default text size. */
const FOLDED_HEIGHT = 44;
const SPRING = { damping: 22, stiffness: 220, mass: 0.9, overshootClamping: true };
const BIO_TEXT = 'text-[14px] leading-[22px] text-text/75';

/** Returns the height style of the text. Changes are animated, except for the first one. */
function useBioHeight(height: number) {
  const bioHeight = useSharedValue(0);
  const isApplied = useRef(false);
  useEffect(() => {
    if (height === 0) return;
    bioHeight.set(isApplied.current ? withSpring(height, SPRING) : height);
    isApplied.current = true;
  }, [height, bioHeight]);
  return useAnimatedStyle(() => ({ height: bioHeight.get() || 'auto' }));
}

/**
 * A text that is cut after two lines until the user expands it. Set a `key` when the text changes.
 */
export function FoldingBio({ bio }: { bio: string }) {
  const { t } = useTranslation();
  const foldedHeight = Math.ceil(FOLDED_HEIGHT * getTextScale());
  const [isExpanded, setIsExpanded] = useState(false);
  const [wholeHeight, setWholeHeight] = useState(0);
  const isOverflowing = wholeHeight > foldedHeight;
  const heightStyle = useBioHeight(isExpanded ? wholeHeight : Math.min(wholeHeight, foldedHeight));

  const fold = () => setIsExpanded(false);
  const copy = async () => {
    try {
      await copyText(bio);
      toast.success(t('复制成功'));
    } catch {
      // Some browsers deny access to the clipboard.
    }
  };

  return (
    <View>
      {/*
       * One element handles both gestures, so that a long press, which copies the text, does not
       * also collapse it.
       */}
      <Pressable
        role={isExpanded ? 'button' : undefined}
        aria-label={isExpanded ? t('收起') : undefined}
        tabIndex={isExpanded ? 0 : -1}
        delayLongPress={350}
        onLongPress={() => void copy()}
        onPress={isExpanded ? fold : undefined}
      >
        <Animated.View className="overflow-hidden" style={heightStyle}>
          <Text numberOfLines={isExpanded ? undefined : FOLDED_LINES} className={BIO_TEXT}>
            {bio}
          </Text>
          {isExpanded ? null : (
            <View
              aria-hidden
              pointerEvents="none"
              className="absolute inset-x-0 top-0 select-none opacity-0"
              onLayout={({ nativeEvent }) => setWholeHeight(Math.ceil(nativeEvent.layout.height))}
            >
              <Text className={BIO_TEXT}>{bio}</Text>
            </View>
          )}
        </Animated.View>
      </Pressable>
      {isOverflowing ? (
        <Button
          text={t(isExpanded ? '收起' : '查看更多')}
          hitSlop={10}
          className="touch-target mt-1 self-end overflow-visible"
          textClassName={`text-[13px] leading-[22px] ${PINK_TEXT_CLASS}`}
          onPress={() => setIsExpanded(!isExpanded)}
        />
      ) : null}
    </View>
  );
}
