import { View } from 'react-native';
import Animated, { useReducedMotion, type CSSAnimationKeyframes } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { OutlinedThought } from './OutlinedThought';
import { buildThoughtDisplayItems, chunkThoughtRows } from './thoughts';

/** Horizontal offsets of the rows, in points. */
const SHIFTS = [-10, 10, -6];
/** Delay between two thoughts, in milliseconds. */
const PAUSE = 140;
const HEADING = '#E0D3D8';

const POP: CSSAnimationKeyframes = {
  '0%': { opacity: 0, transform: [{ scale: 0 }] },
  '40%': { opacity: 1, transform: [{ scale: 1.2 }] },
  '100%': { opacity: 1, transform: [{ scale: 1 }] },
};

/**
 * Shows what the role thought when it recalled the message. The thoughts appear one after the
 * other.
 */
export function InnerThoughtsSection({ thoughts }: { thoughts: readonly string[] }) {
  const { t } = useTranslation();
  const isStill = useReducedMotion();
  if (thoughts.length === 0) return null;

  const popIn = (position: number) => ({
    animationName: POP,
    animationDuration: 500,
    animationDelay: position * PAUSE,
    animationFillMode: 'both' as const,
  });
  const items = buildThoughtDisplayItems(thoughts).map((item, position) => ({ item, position }));
  return (
    <View>
      <View
        className="mb-2.5 mt-[18px] min-w-[120px] self-end border-b"
        style={{ borderColor: HEADING }}
      >
        <ThemedText type="sm" role="heading" color={HEADING} className="pb-1.5 text-right">
          {t('·TA的内心OS')}
        </ThemedText>
      </View>
      <View className="gap-1.5">
        {chunkThoughtRows(items).map((row, index) => (
          <View
            key={row[0]!.position}
            className="flex-row flex-wrap justify-center"
            style={{ transform: [{ translateX: SHIFTS[index % SHIFTS.length]! }] }}
          >
            {row.map(({ item, position }) => (
              <Animated.View key={position} style={!isStill && popIn(position)}>
                <OutlinedThought {...item} />
              </Animated.View>
            ))}
          </View>
        ))}
      </View>
    </View>
  );
}
