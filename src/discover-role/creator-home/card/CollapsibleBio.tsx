import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View, type LayoutChangeEvent } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { Button, PINK_TEXT_CLASS } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';

const MAX_COLLAPSED_LINES = 2;
const SPRING = { damping: 22, stiffness: 220, mass: 0.9, overshootClamping: true };
const BIO_CLASS = 'text-[14px] leading-[22px] text-text/75';
/** The line height in `BIO_CLASS`, before the user's text size is applied. */
const LINE_HEIGHT = 22;

/**
 * Returns a style that animates changes of the text's height. The first measured height is applied
 * without an animation.
 */
function useBioHeightStyle(height: number | undefined) {
  const bioHeight = useSharedValue<number | undefined>(undefined);
  const hasInitialHeight = useRef(false);
  useEffect(() => {
    if (height === undefined) return;
    bioHeight.set(hasInitialHeight.current ? withSpring(height, SPRING) : height);
    hasInitialHeight.current = true;
  }, [height, bioHeight]);
  return useAnimatedStyle(() => ({ height: bioHeight.get() ?? 'auto' }));
}

/** A text of which only two lines are visible until the user expands it. */
export const CollapsibleBio = ({ bio }: { bio: string }) => (
  // The key changes with the text, so that a new text is collapsed and measured again.
  <MeasuredBio key={bio} bio={bio} />
);

function MeasuredBio({ bio }: { bio: string }) {
  const { t } = useTranslation();
  const [isExpanded, setIsExpanded] = useState(false);
  /** The height of the whole text. Undefined until it is measured. */
  const [fullHeight, setFullHeight] = useState<number>();
  const lineHeight = LINE_HEIGHT * getTextScale();
  const isOverflowing = Math.round((fullHeight ?? 0) / lineHeight) > MAX_COLLAPSED_LINES;
  const collapsedHeight = isOverflowing ? Math.ceil(MAX_COLLAPSED_LINES * lineHeight) : fullHeight;
  const heightStyle = useBioHeightStyle(isExpanded ? fullHeight : collapsedHeight);

  const measureText = ({ nativeEvent }: LayoutChangeEvent) => {
    const height = Math.ceil(nativeEvent.layout.height);
    // Ignore the height 0, which browsers report while another page covers this page.
    if (height > 0) setFullHeight(height);
  };

  const copy = async () => {
    try {
      await copyText(bio);
      toast.success(t('复制成功'));
    } catch {
      // Ignore the error, because some browsers deny access to the clipboard.
    }
  };

  return (
    <View>
      {/*
       * A long press copies the text. A press collapses the expanded text. The same element handles
       * both, because with two elements, a long press would also collapse the text.
       */}
      <Pressable
        role={isExpanded ? 'button' : undefined}
        aria-label={isExpanded ? t('收起') : undefined}
        tabIndex={isExpanded ? 0 : -1}
        delayLongPress={350}
        onLongPress={() => void copy()}
        onPress={isExpanded ? () => setIsExpanded(false) : undefined}
      >
        <Animated.View className="overflow-hidden" style={heightStyle}>
          <Text numberOfLines={isExpanded ? undefined : MAX_COLLAPSED_LINES} className={BIO_CLASS}>
            {bio}
          </Text>
          {/*
           * Measures the whole text. Also needed while the text is expanded, in case the width
           * changes.
           */}
          <View
            aria-hidden
            pointerEvents="none"
            className="absolute inset-x-0 top-0 select-none opacity-0"
            onLayout={measureText}
          >
            <Text className={BIO_CLASS}>{bio}</Text>
          </View>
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
