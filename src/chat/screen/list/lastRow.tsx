import { View } from 'react-native';
import type { LocalMessage } from '@/model';
import { ThemedActivityIndicator } from '@/ui/kit';

/**
 * An extra row below the last message. A list that opens at its end scrolls to the top of its last
 * row, and the last message may be taller than the screen.
 */
export const LAST_ROW: LocalMessage = { id: 'end', role: 'system', content: '', createdAt: 0 };

interface LastRowProps {
  /** The height that the composer covers. */
  space: number;
  /** Whether newer messages are loading. */
  isLoading: boolean;
}

/**
 * Renders the extra row. It is not the list's footer, because the list ignores the footer when it
 * aligns a short chat to the bottom.
 */
export const LastRow = ({ space, isLoading }: LastRowProps) => (
  <>
    {isLoading ? (
      <View className="h-11 items-center justify-center">
        <ThemedActivityIndicator size="small" variant="muted" />
      </View>
    ) : null}
    {/* The list skips rows without a height. */}
    <View style={{ height: Math.max(1, space) }} />
  </>
);
