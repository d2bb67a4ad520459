import { useTranslation } from 'react-i18next';
import { Pressable, useWindowDimensions, View } from 'react-native';
import { ThemedText } from '@/ui/kit';

const DELETE = '⌫';
const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['', '0', DELETE],
];

/** Below this height of the window, large keys would leave too little room for the code. */
const ROOMY = 700;
const KEY = { large: 56, small: 44 };
const GAP = 8;
/** An iPhone draws no letter that is higher than its key. */
export const MOST_SCALE = 1.5;

const useKeyHeight = () => (useWindowDimensions().height >= ROOMY ? KEY.large : KEY.small);

/** Known before the keypad is drawn, for what has to stay clear of it. */
export const useKeypadHeight = () => ROWS.length * (useKeyHeight() + GAP) - GAP;

interface KeypadProps {
  onDigit: (digit: string) => void;
  onDelete: () => void;
}

/** The digits, always in the same place. */
export function Keypad({ onDigit, onDelete }: KeypadProps) {
  const { t } = useTranslation();
  const height = useKeyHeight();
  return (
    <View style={{ gap: GAP }}>
      {ROWS.map((row) => (
        <View key={row.join()} className="flex-row gap-2">
          {row.map((key) =>
            key ? (
              <Pressable
                key={key}
                accessibilityRole="button"
                accessibilityLabel={key === DELETE ? t('删除') : key}
                // Who has keys to reach it with types right into the field.
                tabIndex={-1}
                className="flex-1 items-center justify-center rounded-2xl bg-surface active:bg-primary/20"
                style={{ height }}
                onPress={() => (key === DELETE ? onDelete() : onDigit(key))}
              >
                <ThemedText type="2xl" maxFontSizeMultiplier={MOST_SCALE} className="font-medium">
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
