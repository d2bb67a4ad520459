import { View } from 'react-native';
import Animated, { useReducedMotion, type CSSAnimationKeyframes } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { OutlinedThought } from './OutlinedThought';
import { buildThoughtDisplayItems, chunkThoughtRows } from './thoughts';

/**
 * The horizontal offset of each row, in points. After the last offset, the next row uses the first
 * one again.
 */
const ROW_OFFSETS = [-10, 10, -6];
/** The delay between the animations of two thoughts, in milliseconds. */
const THOUGHT_DELAY_MS = 140;
const HEADING_COLOR = '#E0D3D8';

const POP_IN_KEYFRAMES: CSSAnimationKeyframes = {
  '0%': { opacity: 0, transform: [{ scale: 0 }] },
  '40%': { opacity: 1, transform: [{ scale: 1.2 }] },
  '100%': { opacity: 1, transform: [{ scale: 1 }] },
};

/** The thoughts that the role had when it recalled the message. They fade in one after another. */
export function InnerThoughtsSection({ thoughts }: { thoughts: readonly string[] }) {
  const { t } = useTranslation();
  const isMotionReduced = useReducedMotion();
  if (thoughts.length === 0) return null;

  const getPopInStyle = (position: number) => ({
    animationName: POP_IN_KEYFRAMES,
    animationDuration: 500,
    animationDelay: position * THOUGHT_DELAY_MS,
    animationFillMode: 'both' as const,
  });
  const items = buildThoughtDisplayItems(thoughts).map((item, position) => ({ item, position }));
  return (
    <View>
      <View
        className="mb-2.5 mt-[18px] min-w-[120px] self-end border-b"
        style={{ borderColor: HEADING_COLOR }}
      >
        <ThemedText type="sm" role="heading" color={HEADING_COLOR} className="pb-1.5 text-right">
          {t('·TA的内心OS')}
        </ThemedText>
      </View>
      <View className="gap-1.5">
        {chunkThoughtRows(items).map((row, index) => (
          <View
            key={row[0]!.position}
            className="flex-row flex-wrap justify-center"
            style={{ transform: [{ translateX: ROW_OFFSETS[index % ROW_OFFSETS.length]! }] }}
          >
            {row.map(({ item, position }) => (
              <Animated.View key={position} style={!isMotionReduced && getPopInStyle(position)}>
                <OutlinedThought {...item} />
              </Animated.View>
            ))}
          </View>
        ))}
      </View>
    </View>
  );
}
