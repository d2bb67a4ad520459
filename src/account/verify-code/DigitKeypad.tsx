import { useTranslation } from 'react-i18next';
import { Pressable, useWindowDimensions, View } from 'react-native';
import { ThemedText } from '@/ui/kit';

const DELETE_KEY = '⌫';
const KEY_ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['', '0', DELETE_KEY],
];

/**
 * The minimum window height for large keys. In shorter windows, the keys are smaller, to leave
 * enough space for the code.
 */
const MIN_HEIGHT_FOR_LARGE_KEYS = 700;
const KEY_HEIGHTS = { large: 56, small: 44 };
const KEY_GAP = 8;
/** The maximum font scale of the keys. iOS cuts off characters that are taller than their key. */
export const MAX_KEY_FONT_SCALE = 1.5;

const useKeyHeight = () =>
  useWindowDimensions().height >= MIN_HEIGHT_FOR_LARGE_KEYS ? KEY_HEIGHTS.large : KEY_HEIGHTS.small;

/** Returns the height of the keypad, for elements that must not overlap it. */
export const useKeypadHeight = () => KEY_ROWS.length * (useKeyHeight() + KEY_GAP) - KEY_GAP;

interface KeypadProps {
  onDigit: (digit: string) => void;
  onDelete: () => void;
}

export function DigitKeypad({ onDigit, onDelete }: KeypadProps) {
  const { t } = useTranslation();
  const height = useKeyHeight();
  return (
    <View style={{ gap: KEY_GAP }}>
      {KEY_ROWS.map((row) => (
        <View key={row.join()} className="flex-row gap-2">
          {row.map((key) =>
            key ? (
              <Pressable
                key={key}
                accessibilityRole="button"
                accessibilityLabel={key === DELETE_KEY ? t('删除') : key}
                // The keys need no keyboard focus, because a hardware keyboard types into the text
                // field.
                tabIndex={-1}
                className="flex-1 items-center justify-center rounded-2xl bg-surface active:bg-primary/20"
                style={{ height }}
                onPress={() => (key === DELETE_KEY ? onDelete() : onDigit(key))}
              >
                <ThemedText
                  type="2xl"
                  maxFontSizeMultiplier={MAX_KEY_FONT_SCALE}
                  className="font-medium"
                >
                  {key}
                </ThemedText>
              </Pressable>
            ) : (
              <View key="gap" className="flex-1" />
            ),
          )}
        </View>
      ))}
    </View>
  );
}
